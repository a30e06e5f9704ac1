import { cardLayout } from '../cards/card_layout';
import { cardPng } from '../cards/card_png';
import { itemFacts } from '../cards/item_facts';
import { categoryOf, describeSerial } from '../game/items';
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

/** Everything that the desktop app knows of an item from the game's data, without the running game. */
function offlineCard(serial: string): Record<string, unknown> | undefined {
  const item = describeSerial(serial);
  if (!item) return undefined;
  const { name, type, manufacturer, characterClass, rarity, level } = item;
  const { stats, ...facts } = itemFacts(item);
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
    ...facts,
    ...(stats && { ...stats, stats_source: 'ravor' }),
  };
}

function picture(serial: string, compact = false): Buffer | undefined {
  const item = describeSerial(serial);
  return item && cardPng(cardLayout(item, compact));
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
        ...(off && { offline: true }),
        serial,
        session: pc.pairing.instance,
        image: {
          base64: picture(serial, layout === 'compact')!.toString('base64'),
          layout: layout ?? 'expanded',
        },
        widget: {
          Name: item.name,
          WhiteHeader: item.type,
          RarityLoc: item.rarity,
          ManufacturerName: item.manufacturer,
        },
      };
    },
    itemCardImages(serials) {
      const known = new Map(host.catalogue().entries.map((row) => [row.serial, row]));
      return {
        items: serials.flatMap((serial) => {
          const { image_url: image, name = '' } = known.get(serial) ?? {};
          return image ? [{ serial, image, itemCard: { name } }] : [];
        }),
      };
    },
    captureNativeCard(card) {
      const image = capture(card);
      return image ? { ok: true, base64: image.toString('base64') } : { ok: false };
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
        return card ? { ok: true, card } : refused('The item code can’t be read.');
      }),
    }),
  };
}
