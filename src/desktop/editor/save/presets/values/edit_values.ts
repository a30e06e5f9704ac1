import { byId, make } from '../../../../../shared/dom/elements';
import { NUMBER_FIELD } from '../../../../../shared/dom/number_fields';
import { wholeDigits } from '../../../../../shared/text';
import { onPanelOpen } from '../../../shell/panels';
import { changedStretch } from '../../../yaml/changed_stretch';
import { getYamlTextareaValue } from '../../file/save_buffer';
import type { SaveFollower } from '../../file/save_events';
import { saveEditorState } from '../../file/save_state';
import { changeSave, getYamlDataFromTextarea, refuseChange } from '../save_document';
import { readValues } from './read_values';
import { VALUE_GROUPS, type ValueField } from './value_fields';

/** How long (ms) after a change of the text the fields follow it. */
const REFRESH_AFTER = { written: 100, typed: 1000, undone: 1000 };

/** A field on the page. */
class FieldView {
  readonly control: HTMLInputElement | HTMLSelectElement;
  /** What the field last showed of the save. An entry that says the same asks for nothing. */
  private shown = '';
  /** What it held when that was last looked at: no entry is applied or refused twice. */
  private settled: string;

  constructor(private readonly field: ValueField) {
    this.control = controlOf(field);
    this.settled = this.control.value;
    this.control.addEventListener('input', () => this.mark());
    this.control.addEventListener('change', () => this.take());
  }

  /** Shows the save's value, unless that would take away what the user is entering. */
  show(save: unknown): void {
    const text = this.field.shown(save);
    const { control } = this;
    const hasFocus = control === document.activeElement;
    if (hasFocus && this.holdsEntry()) return;
    this.shown = text;
    this.settled = text;
    if (control.value === text) return;
    // Whoever has just come to the field types over what is selected.
    const isSelected =
      hasFocus && control instanceof HTMLInputElement && control.selectionEnd !== control.selectionStart;
    control.value = text;
    this.drop();
    if (isSelected) control.select();
    this.mark();
  }

  /** Applies an entry whose field has not been left yet. */
  flush(): void {
    if (this.holdsEntry()) this.control.dispatchEvent(new Event('change', { bubbles: true }));
  }

  /** Forgets such an entry. */
  drop(): void {
    this.settled = this.control.value;
  }

  private holdsEntry(): boolean {
    const { value } = this.control;
    return value !== this.settled && !saysTheSame(value, this.shown);
  }

  private take(): void {
    const entry = this.control.value.trim();
    if (!entry || !this.holdsEntry()) return;
    this.drop();
    const edit = this.field.read(editedDigits(this.shown, entry));
    const isApplied = typeof edit === 'string' ? refuseChange(edit) : changeSave(edit);
    if (isApplied) this.shown = entry;
    this.mark(isApplied ? 'applied' : 'failed');
  }

  /** The status line lies in another panel, so the field's frame tells what came of its entry. */
  private mark(state?: 'applied' | 'failed'): void {
    this.control.classList.toggle('applied', state === 'applied');
    this.control.setAttribute('aria-invalid', String(state === 'failed'));
  }
}

/** An entry that differs by some digits from what was shown still has the page's own signs between its thousands. */
function editedDigits(shown: string, entry: string): string {
  const isEdited = wholeDigits(shown) && !/\D/.test(changedStretch(shown, entry).insert);
  return isEdited ? entry.replace(/[^-\d]/g, '') : entry;
}

/** Whether two entries are one number, however its thousands are parted. */
const saysTheSame = (one: string, other: string) =>
  one.trim() === other || (wholeDigits(one.trim()) ?? one) === wholeDigits(other);

function controlOf({ id, control, attributes }: ValueField): HTMLInputElement | HTMLSelectElement {
  const common = { id, name: id, disabled: saveEditorState.isProcessing };
  if (control !== 'choice')
    return make('input', {
      ...common,
      ...attributes,
      ...NUMBER_FIELD,
      role: control === 'number' && NUMBER_FIELD.role,
    });
  const levels = Array.from({ length: attributes.max! + 1 }, (_, level) =>
    make('option', { text: String(level) }),
  );
  return make('select', common, ...levels);
}

let views: FieldView[] = [];
let refreshTimer = 0;

/** Builds the fields anew. What the former ones had pending was meant for another save. */
function renderEditValues(): void {
  for (const view of views) view.drop();
  views = [];
  byId('edit-values-inputs').replaceChildren(
    ...VALUE_GROUPS.flatMap(({ fields, help }) => [
      make('div', { class: 'value-group' }, ...fields.map(addField)),
      ...(help ? [make('p', { class: 'muted help', text: help })] : []),
    ]),
  );
  updatePresetInputs();
}

function addField(field: ValueField): HTMLElement {
  const view = new FieldView(field);
  views.push(view);
  return make('div', { class: 'field' }, make('label', { for: field.id, text: field.label }), view.control);
}

/** Shows the save's values. While the panel is closed, nobody would see them. */
function updatePresetInputs(): void {
  if (byId('edit-values-content').hidden) return;
  const save = readValues(getYamlTextareaValue()) ?? getYamlDataFromTextarea();
  if (save) for (const view of views) view.show(save);
}

/** Keeps the fields in step with the open save. */
export const editValues: SaveFollower = {
  opened: renderEditValues,
  cleared: renderEditValues,
  changed(cause) {
    clearTimeout(refreshTimer);
    refreshTimer = window.setTimeout(updatePresetInputs, REFRESH_AFTER[cause]);
  },
  flush() {
    for (const view of views) view.flush();
  },
  busy(isBusy) {
    for (const { control } of views) control.disabled = isBusy;
  },
};

/** Fills the fields when their panel opens. */
export function wireEditValues(): void {
  onPanelOpen('edit-values-content', updatePresetInputs);
  // Each language writes amounts of money in its own way.
  window.addEventListener('qelt-language-change', updatePresetInputs);
}
