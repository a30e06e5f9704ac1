import { QeltRyxDlcContract } from '../../src/shared/game/content_packs';
import { itemPicture } from '../cards/item_picture';
import { modded, type SampleItem, sampleItem } from './item_codes';
import type { Random } from './random';

const CREATORS = ['Ann', 'ann', 'Zoë K', 'Rook', 'Old Fen', 'MIRA', 'tumble', ''];
const PACKS = ['base-game-bl4', 'vault-of-the-damned-dlc', 'the-last-resort-dlc'];
/** One part of each content pack; from this entry on, the codes hold them one by one. */
const PACK_PARTS = Object.entries(QeltRyxDlcContract.parts)
  .filter(([, pack], at, all) => all.findIndex(([, name]) => name === pack) === at)
  .map(([part]) => `{${part}}`);
const FIRST_PACK_ENTRY = 12;

/** So many codes have a picture; the files stay small. */
const PICTURES = 24;

/** The codes of the outside catalogue, with the odd entries that real ones have. */
export function ryxCatalogue(random: Random, count: number): object {
  const entries = Array.from({ length: count }, (_, at) => {
    const packPart = PACK_PARTS[at - FIRST_PACK_ENTRY];
    const dropped = sampleItem(random, packPart);
    const isModded = random.chance(0.35) || Boolean(packPart);
    const item = isModded ? modded(dropped) : dropped;
    const creator = random.pick(CREATORS);
    const entry = {
      id: '',
      name: item.name,
      creator,
      serial: item.serial,
      listing: isModded ? 'Modded' : 'Vuzed',
      category: item.characterClass ? 'Class Mods' : item.manufacturer,
      type: item.characterClass || item.type,
      rarity: item.rarity === 'Pearlescent' && at % 2 ? 'Pearl' : item.rarity,
      manufacturer: '',
      source: 'RYX',
      url: '',
      image_url: at < PICTURES ? itemPicture(item) : '',
      deserialized: item.line,
      item_level: item.level,
      dorvane_validator: '',
      dorvane_validator_detail: '',
      tags: ['ryx'],
      catalog_parameters: {
        tacklebox: random.chance(0.2),
        lootlemon: random.chance(0.1),
        text_path: `codes/${isModded ? 'Modded' : 'Vuzed'}/${creator || 'Unknown'}/${item.name}.txt`,
        ...(random.chance(0.6) && { votes: random.whole(0, 40) }),
      },
    };
    return { ...entry, ...ODD_ENTRIES[at]?.(item) };
  });
  return { version: 6, updated: 1_790_000_000, source: 'sample data', entries };
}

/** By their place in the file: what catalogue readers must cope with. */
const ODD_ENTRIES: Record<number, (item: SampleItem) => object> = {
  3: () => ({ name: '' }),
  4: ({ serial }) => ({ serial: 'not a code', code: serial }),
  5(item) {
    const { serial, line } = modded(item);
    return { listing: 'Custom Static', tags: ['ryx', 'modded'], serial, deserialized: line };
  },
  6: () => ({ listing: 'Custom Static', classification: 'Vuzed', tags: 'ryx; gift, classic' }),
  // No picture, but no missing file either: a browser would log that as an error.
  7: () => ({ image_url: 'item_pools.json' }),
  8: () => ({ serial: 'no code at all' }),
  9: () => ({ dlc: ['Gilded Glory', 'Harmonica'] }),
  10: () => ({ dlc: 'Stone Demon' }),
  11: () => ({ name: 'Unnamed Shield <b>"bold"</b>' }),
};

/** The codes of a web site that lists drops; a few stand in the other catalogue too. */
export function lootlemonCatalogue(random: Random, count: number, known: readonly SampleSerial[]): object {
  const entries = Array.from({ length: count }, (_, at) => {
    const item = sampleItem(random);
    return {
      category: `${item.type}s`,
      id: item.name.toLowerCase().replaceAll(' ', '-'),
      manufacturer: random.chance(0.5) ? item.manufacturer : '',
      name: item.name,
      rarity: item.rarity,
      serial: at % 8 === 0 ? known[at]!.serial : item.serial,
      source: 'Lootlemon',
      url: '',
      content: random.pick(PACKS),
      image_url: '',
      type: item.type,
    };
  });
  return { entries };
}

export interface SampleSerial {
  serial: string;
}

/** Codes that somebody collected by hand: no two groups have the same form. */
export function customCatalogue(random: Random): object {
  const items = Array.from({ length: 18 }, () => sampleItem(random));
  return {
    notes: 'Codes may stand at any depth.',
    starter_set: items
      .slice(0, 6)
      .map(({ name, serial, type }) => ({ title: name, code: serial, itemType: type })),
    groups: {
      shields: {
        best: items
          .slice(6, 10)
          .map(({ name, serial }) => ({ label: name, base85: serial, gear_type: 'Shield' })),
      },
      gifts: items.slice(10).map((dropped, at) => {
        const { serial, rarity, line } = at % 2 ? modded(dropped) : dropped;
        return {
          value: serial,
          quality: rarity,
          human: line,
          vuzedOrModded: at % 2 ? 'Modded' : 'Vuzed',
          tags: 'gift | sample',
        };
      }),
    },
  };
}
