import { byId, make } from '../../../../../shared/dom/elements';
import { onPanelOpen } from '../../../shell/panels';
import type { SaveFollower } from '../../file/save_events';
import { saveEditorState } from '../../file/save_state';
import { changeSave, getYamlDataFromTextarea, refuseChange } from '../save_document';
import { VALUE_GROUPS, type ValueField } from './value_fields';

/** How long (ms) after a change of the text the fields follow it. */
const REFRESH_AFTER = { written: 100, typed: 1000, undone: 1000 };

/** A field on the page. */
class FieldView {
  readonly control: HTMLInputElement | HTMLSelectElement;
  /** Whether the field holds an entry that has not been applied. */
  private isBeingEdited = false;

  constructor(private readonly field: ValueField) {
    this.control = controlOf(field);
    this.control.addEventListener('input', () => {
      this.isBeingEdited = true;
      this.mark();
    });
    this.control.addEventListener('change', () => this.take());
  }

  /** Shows the save's value, unless that would take away what the user is entering. */
  show(save: unknown): void {
    const text = this.field.shown(save);
    const { control } = this;
    const hasFocus = control === document.activeElement;
    if ((this.isBeingEdited && hasFocus) || control.value === text) return;
    // Whoever has just come to the field types over what is selected.
    const isSelected =
      hasFocus && control instanceof HTMLInputElement && control.selectionEnd !== control.selectionStart;
    control.value = text;
    if (isSelected) control.select();
    this.mark();
  }

  /** Applies an entry whose field has not been left yet. */
  flush(): void {
    if (this.isBeingEdited) this.control.dispatchEvent(new Event('change', { bubbles: true }));
  }

  /** Forgets such an entry. */
  drop(): void {
    this.isBeingEdited = false;
  }

  private take(): void {
    const entry = this.control.value.trim();
    if (!this.isBeingEdited || !entry) return;
    this.drop();
    const edit = this.field.read(entry);
    const isApplied = typeof edit === 'string' ? refuseChange(edit) : changeSave(edit);
    this.mark(isApplied ? 'applied' : 'failed');
  }

  /** The status line lies in another panel, so the field's frame tells what came of its entry. */
  private mark(state?: 'applied' | 'failed'): void {
    this.control.classList.toggle('applied', state === 'applied');
    this.control.setAttribute('aria-invalid', String(state === 'failed'));
  }
}

function controlOf({ id, control, attributes }: ValueField): HTMLInputElement | HTMLSelectElement {
  const common = { id, name: id, disabled: saveEditorState.isProcessing };
  if (control !== 'choice')
    return make('input', {
      ...common,
      ...attributes,
      role: control === 'number' && 'spinbutton',
      inputmode: 'numeric',
      autocomplete: 'off',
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

/** Shows the save's values. While the panel is closed, nobody would see what megabytes were parsed for. */
function updatePresetInputs(): void {
  const save = !byId('edit-values-content').hidden && getYamlDataFromTextarea();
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
}
