/*
 * Checks how item facts are merged, which screenshots are accepted, how the game's card model is
 * filled, how a list gets its names and where the enlarged card goes. Most cases are tables of
 * input and expected result, passed straight to the functions without a page. `toMatchObject`
 * compares only the fields that are written out, so other fields of a result may change unnoticed,
 * but an array in it must match in length.
 */
import { describe, expect, it, vi } from 'vitest';
import type { CatalogEntry } from '../../bridges/desktop_contract';
import { addressOf } from '../../shared/addresses';
import type { ItemCardEntry } from './card_entry';
import {
  applyOfflineCardToCatalogEntry,
  applyOfflineCardToInventoryEntry,
  type OfflineItemCard,
} from './card_facts';
import { acceptedScreenshot } from './card_pictures';
import { QELTNativeCard } from './native_card_model';
import { QELTNativeInventoryPreview } from './native_inventory_preview';
import { popoutPlace } from './popout_place';

describe("the host's facts", () => {
  const card = { meta_ok: true, display_name: 'Pistol', manufacturer: 'Jakobs', item_type: 'Class Mod' };

  it("leave an inventory row the running game's name, and take away only stats that would be stale", () => {
    const row = {
      meta_source: 'live_card',
      card_ok: true,
      card_name: 'Live',
      dps: 5,
      damage: 7,
      rarity: 'Epic',
    };
    // The row's own rarity outlasts the empty one and its damage of 7 stays, while `dps` goes from
    // 5 to null. The name counts as complete although the card calls its own partial, because it
    // is the row's live name.
    expect(
      applyOfflineCardToInventoryEntry(row, { ...card, rarity: '', name_status: 'partial' }),
    ).toMatchObject({
      ...row,
      display_name: 'Live',
      name_status: 'complete',
      manufacturer: 'Jakobs',
      dps: null,
    });
    // `toBe` asks for the very same object: without usable facts the row comes back itself, not as
    // a copy.
    expect(applyOfflineCardToInventoryEntry(row, { ...card, meta_ok: false })).toBe(row);
  });

  it.each<[row: Partial<CatalogEntry>, more: OfflineItemCard, expected: Partial<CatalogEntry>]>([
    [{ name: 'Mine', manufacturer: 'Order' }, {}, { name: 'Mine', manufacturer: 'Order' }],
    [{ name: 'Mine' }, { stat_prefix: 'Hot' }, { name: 'Pistol', manufacturer: 'Jakobs' }],
    [{ name: 'UNNAMED 7' }, {}, { name: 'Pistol' }],
    [{ type: 'Siren' }, {}, { name: 'Pistol', type: 'Class Mod', character_class: 'Siren' }],
  ])('complete the catalogue row %o', (row, more, expected) => {
    // Later spreads win, so each case states only what differs from the shared card. A name like
    // "UNNAMED 7" counts as missing, and a class found in `type` moves to `character_class`.
    expect(applyOfflineCardToCatalogEntry({ id: '1', ...row }, { ...card, ...more })).toMatchObject(expected);
  });
});

// The SHA-256 of "abc".
const HASH = 'ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad';

it.each<[address: string, hash: string, accepted: boolean]>([
  [`https://${addressOf('catalogueHost')}/RYX/a.png`, HASH, true],
  [`https://${addressOf('libraryHost')}/images/AB-12`, HASH, true],
  [`https://${addressOf('catalogueHost')}/RYX/a.png`, HASH.toUpperCase(), false],
  [`https://${addressOf('catalogueHost')}/RYX/../a.png`, HASH, false],
  [`https://${addressOf('catalogueHost')}.evil.example/RYX/a.png`, HASH, false],
  [`https://${addressOf('libraryHost')}/images/ab/more`, HASH, false],
  [`http://${addressOf('libraryHost')}/images/ab`, HASH, false],
  ['no address', HASH, false],
])('shows the screenshot at %s or not', async (image_url, image_serial_hash, accepted) => {
  // A refusal is an empty string, not an error. The hash must be that of the serial "abc" in lower
  // case, and the address must be https on the exact host, with no step upwards and no further
  // path segment.
  expect(await acceptedScreenshot({ serial: 'abc', image_url, image_serial_hash })).toBe(
    accepted ? image_url : '',
  );
});

describe("a card in the game's layout", () => {
  // `values('a', 'b')` gives `[{ value: 'a' }, { value: 'b' }]`; spreading the string '1234' gives
  // four entries of one character.
  const values = (...texts: string[]) => texts.map((value) => ({ value }));

  it('writes numbers short', () => {
    const numbers = [9999, 12_345, 1_234_567, 15_500_000, 1.25, Number.NaN];
    // 1,234,567 is still counted in thousands, while 15,500,000 is rounded up to 16M. `map` also
    // hands over the index, so a second parameter of `compact` would receive it.
    expect(numbers.map(QELTNativeCard.compact)).toEqual(['9,999', '12k', '1,235k', '16M', '1.3', '—']);
  });

  it.each<[entry: ItemCardEntry, expected: object]>([
    [
      { damage: 1234, projectile_count: 8, reload: 2, crit: 0, shot_cost: 2, level: 0, damage_type: 'Shock' },
      {
        primary_stat_entries: values('1,234 x 8', '2s'),
        tertiary_stat_entries: values('2/Shot'),
        level: 'Lvl 0',
        damagetype1: 'electric',
      },
    ],
    [
      { rarity: 'legendary', description_lines: [], perk_lines: ['a'], red_text: ['x', 'y'] },
      { rarityident: 'common', showlevel: false, secondaryactive: false, redtext: 'x\ny' },
    ],
    [
      { item_type: 'Shield', dps: 3, damage: 4, perk_lines: ['a', 'x', 'a'], red_text: ['x'] },
      {
        itemtype: 'shield',
        hasheadline: false,
        primary_stat_entries: [],
        secondary_stat_entries: values('a'),
      },
    ],
    [
      {
        item_type: 'Class Mod',
        red_text: ['x', 'y'],
        native_equipment: {
          groups: { primary: values(...'1234'), text: values('t'), element: values('a', 'b') },
        },
      },
      { extendedpassives: true, text_stat_entries: [{ loc_text: 't' }], elementtext: 'a | b', redtext: 'x' },
    ],
  ])('draws %j', (entry, expected) => {
    // A level of 0 is still written. The shield loses its damage and dps, and of its lines 'a',
    // 'x', 'a' only one 'a' is left, since 'x' is already red text.
    expect(QELTNativeCard.toNativeCardModel(entry)).toMatchObject(expected);
  });
});

it('names a list by the game, once for each serial and past a failure', async () => {
  const preview = vi.fn(async (serial: string) => {
    if (serial === '@Ub') throw new Error('Busy.');
    return { ok: true, widget: { Name: 'Named' } };
  });
  const progress = vi.fn();
  // One serial comes twice, one fails and one entry has none.
  const entries = [{ serial: '@Ua' }, { serial: '@Ub' }, {}, { serial: '@Ua' }];
  expect(await QELTNativeInventoryPreview.enrich(entries, preview, progress)).toMatchObject([
    { display_name: 'Named' },
    { display_name: 'Card unavailable', native_preview_error: 'Busy.' },
    {},
    { display_name: 'Named' },
  ]);
  // The repeated serial is asked for once and the entry without a serial not at all, which leaves
  // two calls. Progress counts entries instead, hence 4 of 4.
  expect(preview).toHaveBeenCalledTimes(2);
  expect(progress).toHaveBeenLastCalledWith(4, 4);
});

it.each([
  [100, 1400, { left: 312, width: 580 }],
  [1000, 1400, { left: 408, width: 580 }],
  [100, 500, { left: 12, width: 476, top: 480, 'max-height': 308 }],
])('enlarges a card at %i of %i pixels where there is room', (left, view, place) => {
  // The picture is 200 wide and the gap 12. At 100 the panel starts at 300 + 12 = 312; at 1000 the
  // right side lacks room, so it starts at 1000 - 12 - 580 = 408. A view of 500 fits neither side,
  // which leaves 500 - 24 = 476 of width, and 480 + 308 ends 12 above the bottom of 800.
  expect(popoutPlace({ left, right: left + 200, top: 700 }, view, 800)).toMatchObject(place);
});
