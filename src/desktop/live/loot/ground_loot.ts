/*
 * Lets the user choose how far and around whom ground loot is collected, and keeps that choice in
 * the browser. The live values sit in the slider, the check box and state.lootScope, and
 * settings() reads all three afresh for the payload, the labels and the store. Edits run from the
 * controls to the store, stored values the other way, and both paths renew `shown`, against which
 * the next edit is compared.
 */
import type { Payload } from '../../../bridges/game_contract';
import { createBrowserStore } from '../../../shared/browser_store';
import { all, byId } from '../../../shared/dom/elements';
import { setText } from '../../../shared/dom/status_text';
import { fieldsOf } from '../../../shared/loose_data';
import { withChanges } from '../../../shared/records';
import { clamp, wholeTextNumber } from '../../../shared/text';
import { boostScopeFrom } from '../../players/scopes_model';
import { markScope } from '../../players/scopes_summary';
import { getInt } from '../../shell/form';
import { state } from '../../state';

/** In metres. */
const RADIUS = { min: 10, max: 500, usual: 150 };

/** The movement actions that work on loot lying on the ground. */
export const GROUND_LOOT_ACTIONS: readonly string[] = [
  'movement_pull_ground_loot',
  'movement_hide_ground_loot',
  'movement_delete_ground_items',
];

const slider = () => byId<HTMLInputElement>('lootPullRadius');
const unlimitedBox = () => byId<HTMLInputElement>('lootPullUnlimited');

const settings = () => ({
  radius: getInt(slider(), RADIUS.min, RADIUS.max, RADIUS.usual),
  unlimited: unlimitedBox().checked,
  scope: state.lootScope,
});

const store = createBrowserStore({
  key: 'qelt.groundLoot.helpers',
  // Stored data is taken as untyped: a radius of 900 comes back as 500 and one of 3 as 10, and
  // unlimited holds only for a real true.
  read(stored): ReturnType<typeof settings> {
    const { radius, unlimited, scope } = fieldsOf(stored);
    return {
      radius: clamp(Math.round(wholeTextNumber(radius, RADIUS.usual)), RADIUS.min, RADIUS.max),
      unlimited: unlimited === true,
      scope: boostScopeFrom(scope),
    };
  },
});
/** The settings as they were last shown or stored here. */
let shown = {};

/** Where loot is collected, as the game takes it. */
export function groundLootPayload(): Payload {
  // With unlimited ticked and the slider at 150, the game gets radius 0 and the flag; the slider
  // keeps its 150 for later.
  const { radius, unlimited, scope } = settings();
  return {
    loot_radius_m: unlimited ? 0 : radius,
    loot_unlimited: unlimited,
    loot_scope: scope,
    target_player: state.selectedTarget,
  };
}

function updateLootHelperChrome(): void {
  const { radius, unlimited, scope } = settings();
  slider().disabled = unlimited;
  setText(byId('lootPullRadiusValue'), unlimited ? 'All' : `${radius} m`);
  markScope('data-loot-scope', scope);
}

function showAndStore(): void {
  updateLootHelperChrome();
  // The old `shown` has to be taken before it is overwritten, since the difference between the two
  // tells what was edited here.
  const [before, edited] = [shown, settings()];
  shown = edited;
  store.change((kept) => withChanges(kept, before, edited));
}

function showStored(): void {
  const { radius, unlimited, scope } = store.current();
  slider().value = String(radius);
  unlimitedBox().checked = unlimited;
  state.lootScope = scope;
  // Read back from the controls, after all three are set, so that the next edit is compared with
  // what they really hold.
  shown = settings();
  updateLootHelperChrome();
}

/** Binds where ground loot is collected, and restores the last choice. */
export function wireGroundLoot(): void {
  for (const button of all('[data-loot-scope]'))
    button.addEventListener('click', () => {
      state.lootScope = boostScopeFrom(button.dataset.lootScope);
      showAndStore();
    });
  slider().addEventListener('input', showAndStore);
  unlimitedBox().addEventListener('change', showAndStore);
  // Until this has run `shown` is empty, and an edit would have no earlier settings to be compared
  // with.
  showStored();
  store.follow(showStored);
}
