/** The part builder: a few fields in which one part is put together before it joins the item. */
import { all, maybeById } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';
import { leadingInt } from '../../../../shared/text';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { hasSkillTiers } from '../../host_catalogue/records';
import { formatPart } from '../../serial/item_line';
import { boxText, field, markActive, setBox, setShown } from '../form/fields';
import { classicForm, classicOperations } from '../form/form_state';
import { showStatus } from '../form_status';
import { numbersOfRecord, type PartDraft, partsOfDraft, tierId } from './part_edits';

const VALUE_LABELS = new Map([
  ['simple', 'Part ID:'],
  ['typed', 'Part Number:'],
]);

function readDraft(): PartDraft {
  return {
    form: boxText('newPartType'),
    typeId: leadingInt(boxText('newPartTypeId')),
    value: boxText('newPartValue'),
    arrayValues: boxText('newPartArrayValues'),
    skill: classicForm.selectedSkillInfo,
    points: leadingInt(boxText('newPartSkillPoints')) || 1,
  };
}

/** Shows the rows that the chosen form of part needs. */
export function updatePartBuilder(): void {
  if (!field('newPartType')) return;
  if (!hasSkillTiers(classicForm.selectedSkillInfo)) classicForm.selectedSkillInfo = null;
  const { form, skill, points } = readDraft();
  const label = VALUE_LABELS.get(form);
  if (label || form === 'array') {
    setShown('newPartTypeIdRow', form !== 'simple');
    setShown('newPartValueRow', Boolean(label && !skill));
    setShown('newPartArrayRow', !label);
    setShown('newPartSkillPointsRow', Boolean(label && skill));
    setShown('newPartBrowseBtn', Boolean(label));
  }
  if (label) {
    setText(maybeById('newPartValueLabel'), label);
    const id = tierId(skill, points);
    if (id) setBox('newPartValue', id);
  }
  updatePartBuilderPreview();
}

/** Shows what "Add Part" would add, as the line will spell it. */
export function updatePartBuilderPreview(): void {
  if (!field('newPartType')) return;
  const draft = readDraft();
  const tokens = partsOfDraft(draft).map(formatPart).join(' ');
  const tier = draft.skill ? ` (${draft.skill.name}, Tier ${draft.points})` : '';
  setText(maybeById('newPartPreview'), tokens && `Will add: ${tokens}${tier}`);
  setShown('newPartPreview', Boolean(tokens));
}

/** Drops a picked skill whose plain numbers would be other skills on an item of this type. */
export function forgetForeignSkill(itemTypeId: number): void {
  const { form, skill } = readDraft();
  if (form !== 'simple' || !skill || skill.typeId === itemTypeId) return;
  classicForm.selectedSkillInfo = null;
  setBox('newPartValue', 0);
  updatePartBuilder();
}

function refuseZero(): void {
  showStatus('partBuilderStatus', '⚠️ Cannot select parts with value 0', 'error');
}

/** Adds what the builder holds to the item, and makes the builder ready for the next part. */
export function addConfiguredPart(): void {
  const parts = partsOfDraft(readDraft());
  if (!parts.length) {
    refuseZero();
    return;
  }
  classicForm.currentParts.push(...parts);
  classicForm.selectedSkillInfo = null;
  setBox('newPartValue', 0);
  setBox('newPartArrayValues', '');
  classicOperations.renderParts?.();
  updatePartBuilder();
}

/** Puts a part that was picked in the browser into the builder's fields. */
export function pickForBuilder(form: string, record: ClassicPartRecord): void {
  if (VALUE_LABELS.has(form)) {
    const isSkill = hasSkillTiers(record);
    const { typeId, value } = numbersOfRecord(record);
    classicForm.selectedSkillInfo = isSkill ? record : null;
    if (form === 'typed' && typeId) setBox('newPartTypeId', typeId);
    if (isSkill) setBox('newPartSkillPoints', 1);
    else if (value) setBox('newPartValue', value);
    else if (value === 0 || form === 'typed') {
      refuseZero();
      return;
    }
  }
  updatePartBuilder();
}

/** The element whose id is a word followed by a name: "view" and "list" give `viewList`. */
export function elementNamed(word: string, name: string): HTMLElement | null {
  return maybeById(word + name.charAt(0).toUpperCase() + name.slice(1));
}

/** Shows one of the panels from which parts are added. */
export function switchQuickAddTab(tab: string): void {
  markActive(all('.quick-add-content'), elementNamed('quickAdd', tab));
  markActive(all('.quick-tab-btn'), elementNamed('quickTab', tab));
}
