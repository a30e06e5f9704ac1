import { categoryOf, describeSerial } from '../game/items';
import { cardPng } from './card_png';
import type { Host } from './desktop_app';
import { HOME } from './files';
import { type HostTable, refused } from './table';

type CardMethod =
  | 'nativeItemPreview'
  | 'beginNativePreview'
  | 'itemCardImages'
  | 'captureNativeCard'
  | 'saveNativeCardScreenshot'
  | 'serialCardResolve';

const ELEMENTS = ['', 'Fire', 'Shock', 'Cryo', 'Corrosive', 'Radiation'];

/** Everything that the desktop app knows of an item from the game's data, without the running game. */
function offlineCard(serial: string): Record<string, unknown> | undefined {
  const item = describeSerial(serial);
  if (!item) return undefined;
  const { name, type, manufacturer, characterClass, rarity, level } = item;
  const seed = name.length * 7 + level;
  const gun = categoryOf(item) === 'Guns';
  return {
    meta_ok: true,
    meta_source: 'offline_ravor',
    name_status: 'complete',
    display_name: name,
    rarity,
    manufacturer,
    item_type: type,
    character_class: characterClass,
    category: categoryOf(item),
    level,
    element: gun ? ELEMENTS[seed % ELEMENTS.length] : '',
    perk_lines: [`+${5 + (seed % 20)}% Gun Damage`, `+${2 + (seed % 9)}% Movement Speed`],
    red_text: rarity === 'Legendary' ? [`Ask the ${name.split(' ')[1]?.toLowerCase()}.`] : [],
    value: 120 * level + seed,
    ...(gun && {
      stats_source: 'ravor',
      dps: 90 * level + seed,
      damage: 12 * level + seed,
      accuracy: 60 + (seed % 35),
      reload: 1 + (seed % 25) / 10,
      fire_rate: 2 + (seed % 90) / 10,
      magazine: 6 + (seed % 40),
      crit: seed % 3 ? 0 : 15,
    }),
  };
}

function picture(serial: string, compact = false): Buffer | undefined {
  const item = describeSerial(serial);
  if (!item) return undefined;
  const { name, rarity, level, manufacturer, type, characterClass } = item;
  const facts = [
    `${rarity} ${type}`,
    `Level ${level}`,
    manufacturer || characterClass,
    'Drawn by the simulator',
  ];
  return cardPng(rarity, [name, ...(compact ? facts.slice(0, 1) : facts)]);
}

/**
 * Pictures and facts of items. The running game draws cards that the app keeps for later; a host without
 * `nativeItemPreview` (`host.nativeItemPreview.absent`) makes the pages draw cards themselves.
 */
export function cardMethods(host: Host): Pick<HostTable, CardMethod> {
  const { pc, files } = host;
  const drawn = new Set<string>();
  const capture = (card: Record<string, unknown>) => picture(String(card.serial ?? ''));
  return {
    beginNativePreview: () => ({ ok: true }),
    nativeItemPreview(serial, _expanded, layout) {
      const off = pc.faults.active.has('game.off');
      if (off && !drawn.has(serial))
        return refused('Open a supported BL4 game session to generate this card.');
      const item = describeSerial(serial);
      if (!item) return refused('The game can’t read this item code.');
      drawn.add(serial);
      return {
        ok: true,
        offline: off,
        serial,
        session: pc.pairing.instance,
        image: {
          base64: picture(serial, layout === 'compact')!.toString('base64'),
          layout: layout ?? 'expanded',
          warnings: [],
        },
        widget: {
          Name: item.name,
          WhiteHeader: item.type,
          RarityLoc: item.rarity,
          ManufacturerName: item.manufacturer,
          Level: item.level,
        },
      };
    },
    itemCardImages(serials) {
      const known = new Map(host.catalogue().entries.map((row) => [row.serial, row]));
      return {
        ok: true,
        items: serials.flatMap((serial) => {
          const { image_url: image, name = '' } = known.get(serial) ?? {};
          return image ? [{ serial, image, itemCard: { name } }] : [];
        }),
      };
    },
    captureNativeCard(card) {
      const image = capture(card);
      return image ? { ok: true, base64: image.toString('base64') } : refused('This item has no card.');
    },
    saveNativeCardScreenshot(card) {
      const image = capture(card);
      if (!image) return refused('This item has no card.');
      const path = `${HOME}Pictures\\BL4-item-card.png`;
      files.write(path, image);
      return { ok: true, path };
    },
    serialCardResolve: ({ serials }) => ({
      ok: true,
      cards: serials.map((serial) => {
        const card = offlineCard(serial);
        return card ? { ok: true, serial, card } : { ...refused('The item code can’t be read.'), serial };
      }),
    }),
  };
}
