import { byId, fieldText } from '../../../shared/dom/elements';
import { checkNumbers, numberIn } from '../../../shared/dom/number_fields';
import { type HoardWave, WAVE_NUMBERS, type WaveNumber } from '../../../shared/game/wave_plan';

const NUMBER_FIELDS = Object.entries({
  distance: 'hoardWaveDistance',
  spacing: 'hoardWaveSpacing',
  scale: 'hoardWaveScale',
  spawn_points: 'hoardSpawnPoints',
  burst: 'hoardBurstSize',
  stagger: 'hoardStagger',
}) as [WaveNumber, string][];

const field = (id: string) => byId<HTMLInputElement>(id);

/** Shows the options of the selected wave. */
export function showWaveOptions(wave: HoardWave): void {
  for (const [name, id] of NUMBER_FIELDS) field(id).value = String(wave[name]);
  field('hoardWaveAggro').value = wave.aggro;
  field('hoardAutoCleanup').checked = wave.cleanup_loot;
}

/** Takes over what was typed there. Where that is no number, the wave keeps its own. */
export function takeWaveOptions(wave: HoardWave): void {
  for (const [name, id] of NUMBER_FIELDS)
    if (field(id).value !== String(wave[name]))
      wave[name] = numberIn(field(id)) ?? (wave[name] || WAVE_NUMBERS[name].usual);
  wave.aggro = fieldText('hoardWaveAggro') || wave.aggro;
  wave.cleanup_loot = field('hoardAutoCleanup').checked;
}

/** Ends a press that needs the options when one of them is no number. */
export const checkWaveOptions = () => checkNumbers(byId('hoardWaveOptionsFold'));
