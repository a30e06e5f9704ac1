/*
 * Fills the vehicle and preset lists from what the game reports, and sends the user's vehicle
 * orders to it. A catalogue comes in through updateVehicleCatalogFromStatus, waits in undrawn, and
 * becomes options in drawCatalog once its tab is active. Replies to the buttons take the same
 * road, because runVehicleAction hands their data on as if it were a status.
 */
import { type ActionId, type GameStatus, type Payload, TIME_LIMITS } from '../../../bridges/game_contract';
import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { fillListBox, fillSelect } from '../../../shared/dom/select';
import { getValue } from '../../shell/form';
import { unwrapActionData } from '../../shell/replies';
import { whenTabShown } from '../../shell/tabs';
import { runPanelAction } from '../panel_action';

type Vehicle = NonNullable<GameStatus['vehicle_catalog']>[number];

function vehicleLabel({ id, label, category, unlock, verified, unreleased }: Vehicle): string {
  // With the id a1, the unlock x and verified set but nothing else, the text is "a1 (vehicle) [x]
  // verified": notes that don't apply are falsy and get filtered out.
  const notes = [unlock && `[${unlock}]`, verified && 'verified', unreleased && 'unreleased'];
  return [label || id, `(${category || 'vehicle'})`, ...notes].filter(Boolean).join(' ');
}

/** A catalogue that waits for its tab to be shown: a long one would hold up whatever the user does elsewhere. */
let undrawn: Vehicle[] | undefined;

/** Lists the vehicles and the presets that the game offers. A list that it doesn't tell of stays as it is. */
export function updateVehicleCatalogFromStatus({ vehicle_presets, vehicle_catalog }: GameStatus): void {
  if (Array.isArray(vehicle_presets))
    fillSelect(
      byId('vehiclePresetSelect'),
      vehicle_presets.map((name) => ({ value: name, label: name, data: true })),
    );
  // A newer catalogue replaces one that is still waiting.
  if (Array.isArray(vehicle_catalog)) undrawn = vehicle_catalog;
  drawCatalog();
}

function drawCatalog(): void {
  const list = byId<HTMLSelectElement>('vehicleCatalogSelect');
  // While the tab is hidden, undrawn is kept, so that the call through whenTabShown can still draw
  // it.
  if (!undrawn || !list.closest('.tab-panel.active')) return;
  fillListBox(
    list,
    undrawn.map((vehicle) => ({ value: vehicle.id, label: vehicleLabel(vehicle) })),
  );
  // Otherwise each later status would fill the same list again.
  undrawn = undefined;
}

async function runVehicleAction(action: ActionId, payload: Payload): Promise<void> {
  const results = {
    line: byId('vehicleStatus'),
    output: byId('vehicleOutput'),
    timeoutMs: TIME_LIMITS.toggle,
  };
  // A reply without these lists passes undefined on, which fails the Array.isArray checks, so both
  // lists stay.
  const { catalog, presets } = unwrapActionData(await runPanelAction(action, payload, results));
  updateVehicleCatalogFromStatus({ vehicle_catalog: catalog, vehicle_presets: presets } as GameStatus);
}

/** Binds the vehicle presets and the spawning of vehicles. */
export function wireVehicles(): void {
  whenTabShown({ name: 'vehicle catalogue', tabs: ['combat-vehicle'], run: drawCatalog });
  const scope = () => getValue('vehicleScope') || 'local';
  onPress(byId('vehiclePresetApplyBtn'), () =>
    runVehicleAction('vehicle_preset_apply', {
      vehicle_preset: getValue('vehiclePresetSelect') || 'boost',
      scope: scope(),
    }),
  );
  onPress(byId('vehicleSpawnBtn'), () =>
    runVehicleAction('vehicle_spawn', { vehicle_id: getValue('vehicleCatalogSelect'), scope: scope() }),
  );
  onPress(byId('vehicleCatalogRefreshBtn'), () => runVehicleAction('vehicle_catalog', {}));
}
