import { all, byId, make } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { publish } from '../../../../shared/publish';
import { errorText } from '../../../../shared/text';
import type { SaveFollower } from '../file/save_events';
import { HANDLERS } from './handlers';
import { PRESET_GROUPS, PRESETS, type PresetRow } from './preset_table';
import { refuseChange, showPresetStatus } from './save_document';

/** How long (ms) a button keeps the colour of its outcome. */
const OUTCOME_TIME = 3000;

/** Makes the buttons, and publishes every preset by name: some have no button. */
export function renderPresets(): void {
  byId('preset-buttons').replaceChildren(
    ...PRESET_GROUPS.map((group) => {
      const buttons = PRESETS.filter((row) => row.group === group).map(presetButton);
      return make('div', { class: 'preset-group' }, make('h3', { text: group }), make('div', {}, ...buttons));
    }),
  );
  publish(HANDLERS);
}

function presetButton(row: PresetRow): HTMLButtonElement {
  const look = `btn btn-secondary${row.group === 'Reset' ? ' danger' : ''}`;
  const button = make('button', { type: 'button', class: look, text: row.title, title: row.desc });
  let timer = 0;
  onPress(button, async () => {
    clearTimeout(timer);
    button.dataset.state = 'applying';
    const isDone = await runPreset(row);
    if (isDone === undefined) showPresetStatus('');
    button.dataset.state = isDone === undefined ? 'idle' : isDone ? 'applied' : 'failed';
    timer = window.setTimeout(() => button.setAttribute('data-state', 'idle'), OUTCOME_TIME);
  });
  return button;
}

async function runPreset({ handler, title }: PresetRow): Promise<boolean | undefined> {
  showPresetStatus(`⏳ Applying preset: ${title}...`);
  try {
    return await HANDLERS[handler]();
  } catch (error) {
    console.error(`[Preset] Error applying preset ${title}:`, error);
    return refuseChange(`❌ Error applying preset: ${errorText(error)}`);
  }
}

/** No preset starts while something else works on the save. */
export const presetLock: SaveFollower = {
  busy(isBusy) {
    for (const button of all<HTMLButtonElement>('#preset-buttons button')) button.disabled = isBusy;
  },
};
