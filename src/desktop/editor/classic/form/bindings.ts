/*
 * Connects the fields of the classic form to the functions that run when they change.
 * bindClassicForm walks the BINDINGS table, then adds the manufacturer's listener and sets up the
 * output box. The item's fields rewrite the line through generateCode; those of a new part refresh
 * the builder and, for its form and type, the open browser.
 */
import { pageFields } from '../../../../shared/dom/form_fields';
import { followBuilderType } from '../browser/part_browser';
import { updatePartBuilder } from '../parts/part_builder';
import { bindIfPresent, field, setBox } from './fields';
import { classicForm, showGuidelines } from './form_state';
import { setupOutputCodeAutoUpdate } from './output_box';
import { generateCode } from './write_line';

/** Of the two skin fields, the one that was filled last counts. */
const emptyWhenFilled = (filled: string, other: string) => () => {
  // Emptying a field leaves the other alone. setBox fires no event, so the two cannot clear each
  // other in turn.
  if (pageFields.text(filled)) setBox(other, '');
};

const [SKIN_NUMBER, SKIN_LIST] = ['skinCustomizationValue', 'skinCustomizationDropdown'];

function forgetSkill(): void {
  classicForm.selectedSkillInfo = null;
}

/**
 * Actions run from left to right: the other skin field must be empty before generateCode writes
 * the line.
 */
const BINDINGS: readonly [id: string, event: string, ...actions: (() => void)[]][] = [
  ['typeId', 'change', generateCode],
  ['level', 'input', generateCode, showGuidelines],
  ['seed', 'input', generateCode],
  ['firmwareLock', 'change', generateCode],
  ['buybackFlag', 'change', generateCode],
  [SKIN_NUMBER, 'input', emptyWhenFilled(SKIN_NUMBER, SKIN_LIST), generateCode],
  [SKIN_LIST, 'change', emptyWhenFilled(SKIN_LIST, SKIN_NUMBER), generateCode],
  ['newPartType', 'change', forgetSkill, updatePartBuilder, followBuilderType],
  ['newPartSkillPoints', 'change', updatePartBuilder],
  ['newPartTypeId', 'change', updatePartBuilder, followBuilderType],
  ['newPartValue', 'input', updatePartBuilder],
  ['newPartArrayValues', 'input', updatePartBuilder],
];

/** Binds those fields of the classic form that the page has. */
export function bindClassicForm(): void {
  for (const [id, event, ...actions] of BINDINGS) {
    for (const action of actions) bindIfPresent(id, event, action);
  }
  const manufacturer = field('manufacturer');
  // The mark on the element keeps a second call from binding this listener again.
  if (manufacturer && !manufacturer.dataset.guidelinesListener) {
    manufacturer.dataset.guidelinesListener = 'true';
    bindIfPresent('manufacturer', 'change', showGuidelines);
  }
  setupOutputCodeAutoUpdate();
}
