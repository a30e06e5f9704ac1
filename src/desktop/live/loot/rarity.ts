import { callHost, type HostReply } from '../../../bridges/desktop_contract';
import type { ActionId, GameStatus, Payload } from '../../../bridges/game_contract';
import { all, byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { setLine, setText } from '../../../shared/dom/status_text';
import { isUnknown } from '../../../shared/outcome';
import { getInt } from '../../shell/form';
import { unwrapActionData } from '../../shell/replies';
import { state } from '../../state';
import { bridgeStatus } from '../../status/status_loop';
import { keepPreset, presetOf } from '../kept_preset';
import { runPanelAction } from '../panel_action';
import {
  describeDropRate,
  RARITIES,
  type Rarity,
  type RarityPreset,
  rarityPreset,
  rarityWeightsToPercentPreset,
  savedPercents,
  USUAL_PERCENT,
} from './rarity_model';

const idOf = (rarity: Rarity) => `rarity${rarity[0]!.toUpperCase()}${rarity.slice(1)}`;
const sliderOf = (rarity: Rarity) => byId<HTMLInputElement>(`${idOf(rarity)}Percent`);
const percentOf = (rarity: Rarity) => getInt(sliderOf(rarity), 0, USUAL_PERCENT, USUAL_PERCENT);

/** The sliders as the game takes them. */
export function rarityPayload(): Payload {
  return Object.fromEntries(RARITIES.map((rarity) => [`rarity_${rarity}_percent`, percentOf(rarity)]));
}

function updateRarityValueLabels(): void {
  for (const rarity of RARITIES) setText(byId(`${idOf(rarity)}Value`), `${percentOf(rarity)}%`);
}

/** Moves the sliders that a preset names. Answers whether any stood elsewhere. */
function setRarityPreset(preset: RarityPreset): boolean {
  const moved = RARITIES.filter((rarity) => rarity in preset && preset[rarity] !== percentOf(rarity));
  for (const rarity of moved) sliderOf(rarity).value = String(preset[rarity]);
  updateRarityValueLabels();
  return moved.length > 0;
}

/** The PC answers with the usual weights when none were ever saved; only saved ones bear a time. */
const withContent = <Reply extends HostReply<'loadRaritySettings' | 'saveRaritySettings'>>(reply: Reply) => {
  const { preset, rememberOnStart, updated_at } = (!isUnknown(reply) && reply.data) || {};
  return [reply, { preset: updated_at ? presetOf(preset) : undefined, atStart: !!rememberOnStart }] as const;
};

const kept = keepPreset({
  ids: {
    line: 'rarityStatus',
    save: 'raritySavePresetBtn',
    load: 'rarityLoadPresetBtn',
    atStart: 'rarityRememberPreset',
  },
  texts: {
    unavailable: 'Rarity preset storage is unavailable in this shell.',
    loadFailed: 'Rarity preset load failed.',
    saveFailed: 'Rarity preset save failed.',
    saved: 'Saved current rarity sliders as the rarity preset.',
    savedAndTicked:
      'Rarity preset saved. It will load into the sliders on startup, but will not apply until you click Apply.',
    savedAndUnticked:
      'Rarity preset saved. Startup loading is off; sliders will start at vanilla unless you load the preset.',
    ticked:
      'The saved rarity preset will load into the sliders on startup, but will not apply until you click Apply.',
    unticked: 'Startup loading is off. The saved rarity preset stays.',
    nothingToLoad: 'No saved rarity preset to load.',
    loaded: 'Loaded saved rarity sliders. Drops stay unchanged until you click Apply.',
  },
  fields: () => RARITIES.map(sliderOf),
  read: () => rarityPreset(percentOf),
  fill: (saved) => setRarityPreset(savedPercents(saved)),
  loadFile: () => callHost('loadRaritySettings').then(withContent),
  saveFile: ({ preset, atStart }) =>
    callHost('saveRaritySettings', { version: 1, preset, rememberOnStart: atStart }).then(withContent),
});

/** Restores the saved sliders if the user wants that. Nothing is sent to the game. Answers whether the PC could read them. */
export async function loadRaritySettings(): Promise<boolean> {
  const saved = await kept.load();
  if (!saved) return false;
  if (!saved.preset) kept.say('No saved rarity preset. Startup sliders use vanilla 100% weights.', 'warning');
  else if (saved.atStart) {
    kept.fillUnedited(saved.preset);
    kept.say('Saved rarity sliders loaded. Drops stay unchanged until you click Apply.', 'ok');
  } else
    kept.say(
      'Saved rarity sliders found, but startup loading is off. Current sliders remain vanilla until you load or change them.',
      'warning',
    );
  return true;
}

/** Commands under way. Their news belongs in the status line, and nothing else meanwhile. */
let sending = 0;
/** A paused game has yet to apply what the sliders show. */
let isQueued = false;

/**
 * Has the sliders follow a change of the game's weights. Unless forced, it leaves alone a preset restored at
 * the start and a slider in use.
 */
export function syncBoostingRaritySlidersFromBridge(status: GameStatus, { force = false } = {}): void {
  const weights = rarityWeightsToPercentPreset(status.rarity_weights);
  if (!Object.keys(weights).length) return;
  const revision = Number.isFinite(status.rarity_revision) ? status.rarity_revision : undefined;
  if (!force) {
    if (state.rarityBridgeRevision === undefined && kept.forStart()) {
      state.rarityBridgeRevision = revision;
      return;
    }
    if (revision !== undefined && revision === state.rarityBridgeRevision) return;
    if (RARITIES.some((rarity) => sliderOf(rarity) === document.activeElement)) return;
  }
  state.rarityBridgeRevision = revision ?? state.rarityBridgeRevision;
  const isNews = setRarityPreset(weights) || isQueued;
  isQueued = false;
  if (isNews && !sending) kept.say('Synced from in-game Quick Menu / bridge.', 'ok');
}

/** The game is off, and its next start is one like the page's own. */
export function forgetRarityWeights(): void {
  state.rarityBridgeRevision = undefined;
  if (kept.forStart()) void loadRaritySettings();
}

/** Shows whether every drop happens. */
export function syncDropRateStatus({ drop_rate }: GameStatus): void {
  setLine(byId('dropRateStatus'), ...describeDropRate(drop_rate));
}

/** Takes back what was said of the drop rate when the game goes off. */
export function forgetDropRate(): void {
  setLine(byId('dropRateStatus'), '100% Drop Rate: awaiting game status.');
}

const only = (wanted: Rarity) => rarityPreset((rarity) => (rarity === wanted ? USUAL_PERCENT : 0));

/** The game knows these by their actions; the sliders only show them. */
const FIXED_PRESETS: Partial<Record<ActionId, RarityPreset>> = {
  rarity_reset: rarityPreset(() => USUAL_PERCENT),
  rarity_only_legendary: only('legendary'),
  rarity_only_pearlescent: only('pearlescent'),
};

async function runRarityAction(action: ActionId): Promise<void> {
  setRarityPreset(FIXED_PRESETS[action] ?? {});
  sending++;
  const payload = action === 'rarity_apply' ? rarityPayload() : {};
  const reply = await runPanelAction(action, payload, { line: byId('rarityStatus') });
  isQueued = unwrapActionData(reply).queued === true;
  const { data } = await bridgeStatus({ quiet: true });
  if (data?.ok && !isQueued) syncBoostingRaritySlidersFromBridge(data, { force: true });
  sending--;
}

async function runDropRateAction(action: ActionId): Promise<void> {
  await runPanelAction(action, {}, { line: byId('dropRateStatus') });
  await bridgeStatus({ quiet: true });
}

/** Binds the rarity weights and the drop rate. */
export function wireRarity(): void {
  kept.wire();
  for (const rarity of RARITIES) sliderOf(rarity).addEventListener('input', updateRarityValueLabels);
  for (const button of all('[data-rarity-action]')) {
    const action = button.dataset.rarityAction as ActionId;
    onPress(button, () => (action.startsWith('drop_rate') ? runDropRateAction : runRarityAction)(action));
  }
  updateRarityValueLabels();
}
