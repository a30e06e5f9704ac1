/*
 * Draws a row with On and Off buttons for each gameplay toggle, and sends the user's choices to
 * the game. The latest status is kept in latestFarmingStatus; drawRows combines it with the chosen
 * players, so it can run again when either changes. Presses go through setFeature, which adds the
 * players where the toggle needs them, and then through runFarmingLabAction, which reports the
 * outcome. wireFarmingLab must build the rows before the first drawing.
 */
import {
  type FarmingLabStatus,
  type GameStatus,
  type Payload,
  TIME_LIMITS,
} from '../../../bridges/game_contract';
import { originalText } from '../../../i18n/page_translator';
import { all, byId, make } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { type LineKind, setLine } from '../../../shared/dom/status_text';
import { refuse } from '../../boosts/scoped_run';
import { playersForBoostScope } from '../../players/scopes';
import { namedBoostTargetProblem } from '../../players/targets';
import { runAction } from '../../shell/actions';
import { state } from '../../state';
import { bridgeStatus } from '../../status/status_loop';
import { replyLine } from '../panel_action';
import { FARMING_GLOBAL_FEATURES, FARMING_LAB_FEATURES } from './farming_features';
import { describeFarmingLab, describeFeature } from './farming_model';
import { wireFarmingTargetPickers } from './farming_pickers';

/** The toggles as the game last reported them, so that another choice of players needs no new reading. */
let latestFarmingStatus: FarmingLabStatus | undefined;

const allOffButtons = () => all<HTMLButtonElement>('[data-farming-all-off]');

/**
 * The status line is repeated in several places of the page, which all show the same text.
 */
function say(text: string, kind: LineKind): void {
  for (const line of all('[data-farming-status]')) setLine(line, text, kind);
}

/** Shows which gameplay toggles are on. Without a status the rows wait for the game. */
export function syncFarmingLabStatus(status?: GameStatus): void {
  // Called without a status this clears the old one, so drawRows then disables the rows instead of
  // showing stale states.
  latestFarmingStatus = status?.farming_lab;
  for (const button of allOffButtons()) button.disabled = !latestFarmingStatus?.features;
  drawRows();
  say(...describeFarmingLab(latestFarmingStatus));
}

function drawRows(): void {
  const players = playersForBoostScope(state.publicBoostScope);
  for (const [id, { hint }] of Object.entries(FARMING_LAB_FEATURES)) {
    const { available, on, note } = describeFeature(id, latestFarmingStatus, players);
    const row = byId(`farmingLab_${id}`);
    const buttons = all<HTMLButtonElement>('[data-farming-feature]', row);
    for (const button of buttons) button.disabled = !available;
    // makeRow puts the On button first, so the mark for an active toggle lands on that one.
    buttons[0]!.classList.toggle('is-on', on);
    setLine(row.querySelector('.status-line'), note, on ? 'ok' : undefined);
    // A toggle with a hint of its own keeps it as its title; the others show the scope that the
    // game reports, or nothing.
    if (!hint) row.title = latestFarmingStatus?.features?.[id]?.scope ?? '';
  }
}

async function runFarmingLabAction(label: string, payload: Payload): Promise<void> {
  say('Applying gameplay control…', 'warning');
  say(
    ...replyLine(await runAction('farming_lab', payload, byId('boostOutput'), TIME_LIMITS.quick, { label })),
  );
  // The reply fills only the status lines. The marks on the rows come from a status, so a fresh
  // one is asked for.
  await bridgeStatus({ quiet: true });
}

async function setFeature(label: string, feature: string, enabled: boolean): Promise<void> {
  const order = { op: 'set', feature, enabled };
  // These toggles go out without target_scope, since the choice of players has no bearing on them.
  if (FARMING_GLOBAL_FEATURES.includes(feature)) return runFarmingLabAction(label, order);
  const scoped = { ...order, target_scope: state.publicBoostScope };
  // Only a named player has to be checked and sent along; the other scopes go out by their name
  // alone.
  if (state.publicBoostScope !== 'selected') return runFarmingLabAction(label, scoped);
  const problem = await namedBoostTargetProblem();
  // With a problem nothing is sent to the game, and the reason appears in the output and in the
  // status lines.
  if (problem) return say(refuse(problem, byId('boostOutput')).message, 'warning');
  return runFarmingLabAction(label, { ...scoped, target_player: state.selectedTarget });
}

function makeRow(id: string, label: string, hint: string): HTMLElement {
  const button = (text: string, name: string, enabled: boolean) => {
    // Voice control goes by the word that shows, so that word begins the button's name.
    const meaning = make('span', { class: 'visually-hidden', text: name });
    // The data attribute is what drawRows finds the two buttons by when it enables or disables
    // them.
    const node = make('button', { type: 'button', data: { farmingFeature: id } }, text, meaning);
    onPress(node, () => setFeature(name, id, enabled));
    return node;
  };
  return make(
    'div',
    { id: `farmingLab_${id}`, class: 'farming-row', title: hint },
    make('div', {}, make('strong', { text: label }), make('p', { class: 'status-line' })),
    button('On', `Enable ${label}`, true),
    button('Off', `Disable ${label}`, false),
  );
}

/** Builds the rows of the gameplay toggles in their panels, and binds them. */
export function wireFarmingLab(): void {
  // The group is part of the panel's id: Weapons leads to farmingLabWeaponsControls, and the empty
  // group to farmingLabControls.
  for (const [id, { group, label, hint }] of Object.entries(FARMING_LAB_FEATURES))
    byId(`farmingLab${group}Controls`).append(makeRow(id, label, hint));
  for (const button of allOffButtons())
    onPress(button, () => runFarmingLabAction(originalText(button), { op: 'off' }));
  wireFarmingTargetPickers();
  // Another choice of players changes what the rows say, though the game's status is the same.
  window.addEventListener('qelt-targets-changed', drawRows);
  // Puts the rows into their waiting state. They must be in the page by now, because drawRows
  // looks each one up by its id.
  syncFarmingLabStatus();
}
