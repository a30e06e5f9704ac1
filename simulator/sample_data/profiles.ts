import { sampleItem } from './item_codes';
import { Random } from './random';

const BANK_ITEMS = 40;

/** Slot numbers have a gap; one serial lacks its "@", and one slot has a field that no editor knows. */
function bankSlots(): string {
  const random = new Random(BANK_ITEMS);
  return Array.from({ length: BANK_ITEMS }, (_, at) => [
    `slot_${at < 2 ? at : at + 1}:`,
    `  serial: '${sampleItem(random)
      .serial.slice(at === 3 ? 1 : 0)
      .replaceAll("'", "''")}'`,
    '  state_flags: 9',
    ...(at === 4 ? ['  pickup_source: vending'] : []),
  ])
    .flat()
    .map((line) => ' '.repeat(12) + line)
    .join('\n');
}

const fogRow = (level: string, grid: string) => `      - levelname: ${level}
        foddimensionx: 128
        foddimensiony: 128
        compressiontype: Zlib
        foddata: ${grid}`;

/**
 * A profile with something for every panel. The unlockables, the black market, the currencies and the vault cards
 * are in shapes of our own invention: they prove nothing about the game.
 */
export const sampleProfile = () => `domains:
  local:
    shared:
      inventory:
        items:
          bank:
${bankSlots()}
          blackmarket_items:
          - itemtype: dad_ps
            itemcomp: inv'dad_ps.comp_05_legendary_slugger'
            gamestage: 50
          - itemtype: dad_shield
            itemcomp: inv'dad_shield.comp_05_legendary_overswarm'
            gamestage: 50
      currencies:
        golden_key: 5
        vaultcard01_tokens: 12
      experience:
      - type: VaultCard01_Experience
        level: 14
        points: 88200
    unlockables: !tags
      unlockable_weapons:
        entries:
        - Unlockable_Weapons.Cosmetics_Weapon_Mat01_Plain
      echo_challenges:
        entries:
        - echo_challenges.collect_city_01
        - echo_challenges.collect_mtn_02
    gbx_discovery_pc_shared:
      saveid: 1186
      fodsaveversion: 2
      foddatas:
${fogRow('City_P', "''")}
${fogRow('Grasslands_P', 'eJztwTEBAAAAwqD+qWcMH6AAAAAAAAAAAAAAAAAAAACAtwGw2cOy')}
${fogRow('World_P', 'eJztwTEBAAAAwqD1T20MH6AAAAAAAAAAAAAAAAAAAACAtwFAAAAB')}
    gbx_discovery_pg_shared:
      dlblob: 'DLMD_City_P_FastTravel:2:DLMD_Retired_P_Camp:1:'
    progression_shared:
      graphs:
      - name: vaultpower_vaultreward_upgrades
        group_def_name: ProgressGroup_Paladin
        nodes:
        - name: Vault Power Upgrade 1 - Increased Regen Speed
          is_activated: true
      - name: sdu_upgrades
        group_def_name: Rez2_GlobalProgressGraph_Group
        nodes:
        - name: Backpack_01
          points_spent: 5
        - name: Backpack_02
          points_spent: 10
      point_pools:
        echotokenprogresspoints: 220
profile_header:
  timestamp: 98765432109876543210
  build: 1.0
`;
