import { type ActionId, type GameStatus, type Payload, TIME_LIMITS } from '../../../bridges/game_contract';
import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { fillListBox, fillSelect } from '../../../shared/dom/select';
import { getValue } from '../../shell/form';
import { unwrapActionData } from '../../shell/replies';
import { runPanelAction } from '../panel_action';

type Vehicle = NonNullable<GameStatus['vehicle_catalog']>[number];

function vehicleLabel({ id, label, category, unlock, verified, unreleased }: Vehicle): string {
  const notes = [unlock && `[${unlock}]`, verified && 'verified', unreleased && 'unreleased'];
  return [label || id, `(${category || 'vehicle'})`, ...notes].filter(Boolean).join(' ');
}

/** Lists the vehicles and the presets that the game offers. A list that it doesn't tell of stays as it is. */
export function updateVehicleCatalogFromStatus({ vehicle_presets, vehicle_catalog }: GameStatus): void {
  if (Array.isArray(vehicle_presets))
    fillSelect(
      byId('vehiclePresetSelect'),
      vehicle_presets.map((name) => ({ value: name, label: name, data: true })),
    );
  if (Array.isArray(vehicle_catalog))
    fillListBox(
      byId('vehicleCatalogSelect'),
      vehicle_catalog.map((vehicle) => ({ value: vehicle.id, label: vehicleLabel(vehicle) })),
    );
}

async function runVehicleAction(action: ActionId, payload: Payload): Promise<void> {
  const results = { line: byId('vehicleStatus'), output: byId('vehicleOutput'), timeoutMs: TIME_LIMITS.toggle };
  const { catalog, presets } = unwrapActionData(await runPanelAction(action, payload, results));
  updateVehicleCatalogFromStatus({ vehicle_catalog: catalog, vehicle_presets: presets } as GameStatus);
}

/** Binds the vehicle presets and the spawning of vehicles. */
export function wireVehicles(): void {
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
