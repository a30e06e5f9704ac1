/*
 * Shows the account's storage tiers, vault powers and token points, and turns each edit into a
 * change of the profile. Drawing derives the state from the profile and hands it to the rows and
 * the points field. Their handlers pass on only the value that was touched, so the rest of the
 * progression stays as it is. The preset button takes a way of its own, which unlocks everything
 * at once. Both ways run inside changeProfile, which gets a failed result when the points do not
 * fit their range.
 */
import { byId, make } from '../../../../shared/dom/elements';
import { readField } from '../../../../shared/dom/number_fields';
import { onPress } from '../../../../shared/dom/press';
import { fillSelect } from '../../../../shared/dom/select';
import { gameManifests } from '../../gamedata/game_data';
import {
  profileDataGetProgressionSharedManifestEmbedded,
  SDU_UPGRADES,
} from '../../gamedata/manifests/shared_graphs';
import { nameOf, onNumber, type Row, showRows, showValue } from '../controls';
import { failed } from '../profile_data';
import { changeProfile, type ProfilePanel, saying } from '../profile_panels';
import { AMOUNTS, refusalOfNumber } from '../whole_numbers';
import {
  type ProgressionChange,
  profileDataApplyProgressionSharedPreset,
  profileDataApplyProgressionSharedUi,
  profileDataDeriveProgressionSharedUiState,
} from './progression';

const STATUS = 'profile-progression-status';

type Line = keyof typeof SDU_UPGRADES;

const PROGRESSION_SDU_ROW_DEFS: Record<Line, string> = {
  Ammo_Pistol: 'Pistol',
  Ammo_SMG: 'SMG',
  Ammo_AR: 'Assault rifle',
  Ammo_SG: 'Shotgun',
  Ammo_SR: 'Sniper',
  Backpack: 'Backpack',
  Bank: 'Bank',
  Lost_Loot: 'Lost loot',
};

/**
 * Asked for on every use, so game data that arrives after the panel was wired counts from the next
 * draw or edit on; until then the embedded manifest serves.
 */
const manifest = () =>
  gameManifests()?.RAVOR_PROGRESSION_SHARED_MANIFEST ?? profileDataGetProgressionSharedManifestEmbedded();

const pointsField = () => byId<HTMLInputElement>('profile-progression-echo-points');
const refusalOfPoints = (points: number | undefined) =>
  points === undefined ? '' : refusalOfNumber(points, AMOUNTS);

function apply(change: ProgressionChange, message: string): void {
  const refusal = refusalOfPoints(change.echoPoints);
  changeProfile(STATUS, (profile) =>
    refusal
      ? failed(refusal)
      : saying(profileDataApplyProgressionSharedUi(profile, manifest(), change), message),
  );
}

/**
 * Without typed points the preset takes the larger of the manifest's default and the profile's
 * own. Either way the storage nodes' cost is the least: a typed 10 against a cost of 50 becomes
 * 50.
 */
function applyManifest(): void {
  const typed = readField(pointsField());
  const points = typed ? Number(typed) : undefined;
  const refusal = refusalOfPoints(points);
  changeProfile(STATUS, (profile) =>
    refusal
      ? failed(refusal)
      : saying(
          profileDataApplyProgressionSharedPreset(profile, manifest(), points),
          'Every tier and every vault power is unlocked.',
        ),
  );
}

function powerRow([name]: [string, boolean]): Row<[string, boolean]> {
  const box = make('input', { type: 'checkbox' });
  box.addEventListener('change', () =>
    apply({ vault: { [name]: box.checked } }, `${box.checked ? 'Switched on' : 'Switched off'}: ${name}`),
  );
  return {
    element: make('label', { class: 'profile-check' }, box, nameOf(name)),
    show([, isOn]) {
      // Setting this from code fires no change event, so drawing does not write back to the
      // profile.
      box.checked = isOn;
    },
  };
}

/**
 * Choosing tier 3 replaces the line's nodes with the template's up to number 3, so a lower choice
 * also takes tiers away.
 */
function tierRow({ line }: { line: Line }): Row<{ line: Line; tier: number }> {
  const label = PROGRESSION_SDU_ROW_DEFS[line];
  const select = make('select', { id: `profile-sdu-${line}` });
  select.addEventListener('change', () =>
    apply({ sduTiers: { [line]: Number(select.value) } }, `Set ${label} to tier ${select.value}.`),
  );
  return {
    element: make('div', { class: 'field' }, make('label', { for: select.id, text: label }), select),
    show({ tier }) {
      // A newer game may have sold tiers that the editor does not know.
      const tiers = new Set([...Array(SDU_UPGRADES[line] + 1).keys(), tier]);
      // If 5 is the highest known tier, a profile at 3 gives 0 to 5, as the set drops the second
      // 3; one at 7 gives 0 to 5 and then 7.
      const choices = [...tiers].map((each) => ({
        value: String(each),
        label: each ? `Tier ${each}` : '0 — none',
        ui: true,
      }));
      fillSelect(select, choices, String(tier));
    },
  };
}

/** The panel "Storage upgrades and vault powers". */
export const progressionPanel: ProfilePanel = {
  contentId: 'progression-shared-inner',
  overlayId: 'progressionSharedOverlay',
  wire() {
    onNumber(pointsField(), (echoPoints) => {
      // An emptied field asks for nothing; "Apply manifest" then takes the template's points.
      if (pointsField().value) apply({ echoPoints }, `SDU token points: ${echoPoints}`);
    });
    onPress(byId('profile-progression-preset-btn'), applyManifest);
  },
  draw(profile) {
    const { vault, sduTiers, echoPoints } = profileDataDeriveProgressionSharedUiState(profile, manifest());
    // A line that only the profile has gets no row, but edits of other lines keep its nodes.
    const lines = (Object.keys(SDU_UPGRADES) as Line[]).map((line) => ({
      line,
      tier: sduTiers.get(line) ?? 0,
    }));
    showRows(byId('profile-progression-vault-list'), [...vault], ([name]) => name, powerRow);
    showRows(byId('profile-progression-sdu-tiers'), lines, ({ line }) => line, tierRow);
    showValue(pointsField(), echoPoints);
  },
};
