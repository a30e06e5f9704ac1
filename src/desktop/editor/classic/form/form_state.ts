/** The item in the classic form, as far as it does not stand in the form's fields. */
import { leadingInt } from '../../../../shared/text';
import { type ClassicPartRecord, classicCatalogue } from '../../host_catalogue/catalogue';
import type { ClassicItem } from '../../host_catalogue/lookup';
import type { ItemCodePart } from '../../serial/item_line';
import { boxText } from './fields';

export const classicForm = {
  currentParts: [] as ItemCodePart[],
  /** The type of the line that was read last. Its simple parts mean something else under any other type. */
  parsedTypeId: null as number | null,
  /** The user is typing into the output box, or that text is being read: the writer must leave the box alone. */
  isUpdatingFromCode: false,
  viewMode: 'grouped',
  /** The skill that was picked for the part builder. */
  selectedSkillInfo: null as ClassicPartRecord | null,
};

/** Operations of the layers above, which the form calls without importing them. Each fills in its own. */
export const classicOperations: {
  renderParts?(): void;
  updateGuidelines?(category: string, typeId: number): void;
  updateGuidelinesChecklist?(): void;
} = {};

/** The type that is chosen in the form; 0 for none. */
export function currentTypeId(): number {
  return leadingInt(boxText('typeId'));
}

/** The form's item, for looking up its parts. */
export function currentItem(): ClassicItem {
  return { catalogue: classicCatalogue, typeId: currentTypeId(), parts: classicForm.currentParts };
}

/** Shows the guidelines for a type that the catalogue knows. */
export function showGuidelines(typeId = currentTypeId()): void {
  const type = classicCatalogue.typeIdMap.get(typeId);
  if (type) classicOperations.updateGuidelines?.(type.category, typeId);
}
