import { type Item, startingItems } from '../game/items';
import { encryptSave } from '../services/save_format';

interface Character {
  name: string;
  class: string;
  level: number;
  /** Whose items it carries: those of this player of the running game. */
  seat: number;
}

export const STEAM_ID = '76561198000000001';
const EPIC_ID = 'a1b2c3d4e5f6789012345678901234ab';

/** Character saves, a profile and a text export, as the game and other tools leave them on a PC. */
export function sampleSaves(home: string): [path: string, bytes: Buffer][] {
  const saves = `${home}Documents\\My Games\\Bl4\\Saved\\SaveGames`;
  const vex = characterSave({ name: 'Vex', class: 'Char_DarkSiren', level: 50, seat: 0 });
  const rafa = characterSave({ name: 'Rafa', class: 'Char_ExoSoldier', level: 34, seat: 3 });
  return [
    [`${saves}\\${STEAM_ID}\\Profiles\\client\\1.sav`, encryptSave(vex, STEAM_ID)],
    [`${saves}\\${STEAM_ID}\\Profiles\\client\\2.sav`, encryptSave(rafa, STEAM_ID)],
    [`${saves}\\${STEAM_ID}\\Profiles\\client\\profile.sav`, encryptSave(profile(), STEAM_ID)],
    // A friend's save: its folder doesn't tell whose it is.
    [`${home}Downloads\\friend.sav`, encryptSave(rafa, EPIC_ID)],
    [`${home}Downloads\\vex.yaml`, Buffer.from(vex)],
  ];
}

function characterSave({ name, class: kind, level, seat }: Character): string {
  const { equipped, backpack } = startingItems(seat, level);
  return `state:
  class: ${kind}
  char_name: ${name}
  char_guid: 1A2B3C4D5E6F47A8B9C0D1E2F3A4B5C${seat}
  experience:
  - type: Character
    level: ${level}
    points: 3430227
  - type: Specialization
    level: 12
    points: 45210
  currencies:
    cash: 125000
    eridium: 4300
    golden_key: 3
  ammo:
    assaultrifle: 420
    pistol: 300
    shotgun: 80
    smg: 540
    sniper: 48
    repairkit: 3
  highest_unlocked_mayhem_level: 2
  inventory: !tags
    items:
      backpack:
${slots(backpack, 8, (at) => (at % 4 ? 1 : 17))}
    equipped_inventory:
      equipped:
${equipped.map(({ serial }, at) => `        slot_${at}:\n        - serial: '${serial}'\n          flags: 1\n          state_flags: 1`).join('\n')}
globals:
  highest_unlocked_vault_hunter_level: 2
  lockdownlifted: false
missions:
  local_sets:
    missionset_main_beach:
      status: Active
      missions:
        mission_main_beach:
          status: Active
          final:
            reach_camp_endstate: completed
lostloot:
  items:
  - serial: '${backpack[0]!.serial}'
    in_machine: true
  slots: 1
stats:
  seed: 92233720368547758079
  ratio: 1.0
`;
}

function profile(): string {
  return `domains:
  local:
    shared:
      inventory:
        items:
          bank:
${slots(startingItems(1, 60).backpack, 12, () => 9)}
      currencies:
        golden_key: 5
`;
}

/** Items as slots of a backpack or bank, indented so far. */
function slots(items: readonly Item[], indent: number, flags: (at: number) => number): string {
  const blanks = ' '.repeat(indent);
  return items
    .flatMap(({ serial }, at) => [
      `slot_${at}:`,
      `  serial: '${serial}'`,
      '  flags: 1',
      `  state_flags: ${flags(at)}`,
    ])
    .map((line) => blanks + line)
    .join('\n');
}
