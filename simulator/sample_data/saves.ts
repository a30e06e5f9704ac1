import { encodeSerial } from '../services/serial_format';
import { MISSION_SETS } from './game_data/missions';
import { sampleItem } from './item_codes';
import { JUDGED_ITEMS } from './judged_items';
import { Random } from './random';

/** The account that the sample saves belong to. */
export const SAMPLE_STEAM_ID = '76561198000000001';

/** Looks like a serial; no service can read it. */
export const REFUSED_SERIAL = '@Ugr$damaged;serial{00';

interface SaveSize {
  items: number;
  /** Side mission sets; they make most of a long player's save. */
  missionSets: number;
}

interface Character {
  name: string;
  class: string;
  level: number;
}

const VEX: Character = { name: 'Vex', class: 'Char_DarkSiren', level: 50 };

/** As after some weeks of play, and about 2 MB. */
export const SAVE_SIZES: Record<'small' | 'large', SaveSize> = {
  small: { items: 60, missionSets: 40 },
  large: { items: 3000, missionSets: 7400 },
};

/** What each equipped slot holds, by place in the backpack: four guns, shield, heavy gun and grenade, repkit, enhancement, class mod. */
const WORN_ITEMS = [[0], [1], [2], [3], [8], [6, 7], [9], [10], [11]];

const STATE_FLAGS = [undefined, 1, 3, 5, 9, 17, 33, 65, 129, 2];
const indent = (depth: number, lines: readonly string[]) => lines.map((line) => ' '.repeat(depth) + line);
const quoted = (serial: string) => `'${serial.replaceAll("'", "''")}'`;

/** A character save as the game writes it, with everything that editors have stumbled over. */
export function sampleSave(size: SaveSize = SAVE_SIZES.small, character = VEX): string {
  const random = new Random(character.level);
  const judged = JUDGED_ITEMS.map(({ line }) => encodeSerial(line));
  const withoutLevel = encodeSerial(JUDGED_ITEMS[0]!.line.replace(', 50|', ', 0|'));
  const serials = [...judged, judged[0]!, withoutLevel, REFUSED_SERIAL];
  while (serials.length < size.items) serials.push(sampleItem(random).serial);
  return [
    ...stateBlock(serials, character),
    ...lostLoot(serials),
    ...progress(random),
    'missions:',
    '  local_sets:',
    ...indent(4, missionSets(size.missionSets, random)),
    'globals:',
    '  highest_unlocked_vault_hunter_level: 5',
    '  lockdownlifted: true',
    'gbx_discovery_pc: !tags',
    '  metrics:',
    '    hasseenworldlist:',
    '    - World_P',
    'save_game_header:',
    '  guid: "0123"',
    '  timestamp: 98765432109876543210',
    '  build: 1.0',
    '',
  ].join('\n');
}

function stateBlock(serials: readonly string[], { name, class: kind, level }: Character): string[] {
  return [
    'state:',
    `  class: ${kind}`,
    `  char_name: ${name}`,
    '  char_guid: 1A2B3C4D5E6F47A8B9C0D1E2F3A4B5C6',
    '  experience:',
    '  - type: Character',
    `    level: ${level}`,
    '    points: 3430227',
    '  - type: Specialization',
    '    level: 12',
    '    points: 48211',
    '  currencies:',
    '    cash: 4815162',
    '    eridium: 2342',
    '    vaultcard01_tokens: 7',
    '  ammo:',
    '    assaultrifle: 420',
    '    pistol: 300',
    '    shotgun: 80',
    '    smg: 360',
    '    sniper: 48',
    '    repairkit: 2',
    '    heavyweapon: 3',
    '  inventory:',
    '    items:',
    '      backpack:',
    ...indent(8, serials.flatMap(backpackSlot)),
    '      unknown_items:',
    '        slot_0:',
    `          serial: ${quoted(serials[3]!)}`,
    '    equipped_inventory:',
    '      equipped:',
    ...indent(8, equippedSlots(serials)),
    '  pending_rewards:',
    `  - serial: ${quoted(serials[5]!)}`,
    '  highest_unlocked_mayhem_level: 3',
  ];
}

/** Worn items are marked so; of the others, every seventh has flags of some kind. */
function flagsOf(at: number): number | undefined {
  if (WORN_ITEMS.flat().includes(at)) return 1;
  return at % 7 === 3 ? [0, 1, 3][at % 3] : undefined;
}

/** Slot numbers have a gap, as after an item was sold. */
function backpackSlot(serial: string, at: number): string[] {
  const flags = flagsOf(at);
  const stateFlags = STATE_FLAGS[at % STATE_FLAGS.length];
  return [
    `slot_${at < 2 ? at : at + 2}:`,
    `  serial: ${quoted(serial)}`,
    ...(flags === undefined ? [] : [`  flags: ${flags}`]),
    ...(stateFlags === undefined ? [] : [`  state_flags: ${stateFlags}`]),
    ...(at === 4 ? ['  pickup_source: vending'] : []),
  ];
}

/** Nine slots, worn items lying in the backpack too; one slot holds two. */
function equippedSlots(serials: readonly string[]): string[] {
  return WORN_ITEMS.flatMap((places, slot) => [
    `slot_${slot}:`,
    ...places.flatMap((at) => [`- serial: ${quoted(serials[at]!)}`, '  flags: 1', '  state_flags: 1']),
  ]);
}

function lostLoot(serials: readonly string[]): string[] {
  const lost = [...serials.slice(0, 24), serials[0]!];
  return [
    'lostloot:',
    '  items:',
    ...lost.flatMap((serial, at) => [
      `  - serial: ${quoted(serial)}`,
      ...(at === 9 ? [] : [`    in_machine: ${at % 2 === 0}`]),
    ]),
    `  slots: ${lost.length}`,
  ];
}

function progress(random: Random): string[] {
  const counters = ['kill_enemies', 'kill_badass', 'open_chests', 'find_eridium_logs', 'vault_symbols'];
  return [
    'progression:',
    '  point_pools:',
    '    characterprogresspoints: 49',
    '    specializationtokenpool: 12',
    '    echotokenprogresspoints: 220',
    '  graphs:',
    '  - name: sdu_upgrades',
    '    group_def_name: Rez2_GlobalProgressGraph_Group',
    '    nodes:',
    '    - name: Backpack_01',
    '      points_spent: 5',
    'stats:',
    '  challenge:',
    ...counters.map((name) => `    ${name}: ${random.whole(0, 900)}`),
    '  achievements:',
    "    '10_worldevents_colosseum': 1",
  ];
}

/** The game's own sets, then invented ones up to a count: sets at one depth, missions and their fields two blanks deeper each. */
function missionSets(count: number, random: Random): string[] {
  const known = Object.values(MISSION_SETS).flat();
  const invented = Array.from({ length: Math.max(0, count - known.length) }, (_, at) => ({
    key: `missionset_side_${at + 1}`,
    missions: [`mission_side_${at + 1}`],
  }));
  return [...known, ...invented].flatMap(({ key, missions }) => {
    const status = random.chance(0.7) ? 'completed' : 'Active';
    return [
      `${key}:`,
      `  status: ${status}`,
      '  missions:',
      ...missions.flatMap((mission) => [
        `    ${mission}:`,
        `      status: ${status}`,
        ...(status === 'Active' ? ['      cursorposition: 3'] : []),
        '      final:',
        `        ${mission}_endstate: ${status}`,
        ...(random.chance(0.5)
          ? ['      objectives:', '        talk_to_contact:', '          updatecount: 1']
          : []),
      ]),
    ];
  });
}
