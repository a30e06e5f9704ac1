/*
 * Checks what a pinned command keeps, where a free slot is found, and how edits of the game's menu
 * are queued, questioned and sent. The edit tests run against a small game in memory: an edit
 * waits its turn, reads the menu, may ask before it replaces something, and is then recorded
 * instead of carried out. A count of waiting commands makes that game look paused, and edits it
 * has taken must then show up in later reads.
 */
import { describe, expect, it } from 'vitest';
import { freePlace, type QuickMenuSnapshot, slotAt } from './quick_menu';
import {
  createMenuEdits,
  type MenuEdit,
  pageClearing,
  pinOf,
  sliderEdit,
  slotEdit,
} from './quick_menu_edits';

const catalog = { give_currency: { basic: 'Give Currency' }, open_bank: { basic: 'Open Bank' } };
/**
 * Kept small so that a page is full with two entries and the search for a free slot wraps round
 * after page 2.
 */
const limits = { max_pages: 3, slots_per_page: 2 };
const entry = (action: string, custom_label = '', payload = {}) => ({
  action,
  label_mode: custom_label ? 'custom' : 'basic',
  custom_label,
  payload,
});
const menuOf = (...pages: unknown[]): QuickMenuSnapshot => ({ catalog, limits, layout: { pages } });
const [first, second] = [
  { page: 0, slot: 0 },
  { page: 0, slot: 1 },
];

// Targets are dropped, and so is a party list with fewer than two members. A label equal to the
// basic one comes back empty, so that it isn't stored as the user's own.
it.each([
  [{ payload: { amount: 5, target_player: '3|Ana' } }, 'Give Currency', '', { amount: 5 }],
  [{ payload: { infinite_jump_target: '3|Ana', target_player: '3|Ana' } }, 'Give Currency', '', {}],
  [{ payload: { party_indices: [1] } }, 'Give Currency', '', {}],
  [{ payload: { party_indices: [0, 1] } }, 'Give Currency', '', { party_indices: [0, 1] }],
  [{ label: 'Give Currency' }, 'Give Currency', '', {}],
  [{ label: 'Pocket money' }, 'Pocket money', 'Pocket money', {}],
])('pins the command %j as "%s"', (command, name, label, values) => {
  expect(pinOf(menuOf(), { action: 'give_currency', ...command })).toEqual({ name, label, values });
});

// With three pages, a search from page 2 goes on to page 0, so the third row ends at the very
// first slot.
it.each([
  ['on the page that is shown', 1, [[], [entry('open_bank')], []], { page: 1, slot: 1 }],
  ['on the pages after it', 1, [[], [entry('a'), entry('b')], { slots: [entry('c')] }], { page: 2, slot: 1 }],
  ['on the first page at last', 2, [[], [], [entry('a'), entry('b')]], { page: 0, slot: 0 }],
  ['nowhere', 0, [0, 1, 2].map(() => [entry('a'), entry('b')]), undefined],
])('finds a free slot %s', (_, page, pages, place) => {
  expect(freePlace(menuOf(...pages), page)).toEqual(place);
});

/** A page before a game, whose menu can be changed behind its back. */
function connect(menu: QuickMenuSnapshot) {
  const game = { menu, waiting: 0 };
  const asked: string[] = [];
  const sent: Record<string, unknown>[] = [];
  // The edits count as still open for as long as something waits in the game.
  const edits = createMenuEdits(async () => game.waiting > 0);
  // Reading goes through the edits, not straight to the game, since that is where open edits are
  // laid over the menu.
  const read = () => edits.read(async () => game.menu);
  const make = (edit: MenuEdit, answer = true) =>
    edits.make(edit, {
      read,
      async mayReplace(question) {
        asked.push(question);
        return answer;
      },
      async send(action, payload) {
        // Sending leaves the game's menu as it is, so whatever a later read shows of an edit comes
        // from the overlay alone.
        sent.push({ action, ...payload });
        return { queued: game.waiting > 0 };
      },
      isOpen: ({ queued }) => queued,
    });
  return { game, asked, sent, edits, read, make };
}

describe('a replacement', () => {
  const bank = { action: 'open_bank', custom_label: '', payload: {} };
  // It has no `seen` of its own, so only a click can tell what the user knows to be there. The
  // rows that add `seen` override the click.
  const pin = slotEdit(first, 'give_currency');
  const byMap = (travel_map: string) => entry('travel_to_map', '', { travel_map });

  // An empty last column means that the edit goes through without a question. A slot counts as
  // seen only if command and values match and it has no label that the user didn't see.
  it.each<[string, unknown, MenuEdit, (page: ReturnType<typeof connect>) => void, string]>([
    ['of a slot that is selected from the start', bank, pin, () => {}, 'Open Bank'],
    ['of a slot that the user has just clicked', bank, pin, ({ edits }) => edits.click(first, bank), ''],
    ['of another slot than that', bank, pin, ({ edits }) => edits.click(second, undefined), 'Open Bank'],
    [
      'of a slot that was free at the click',
      bank,
      pin,
      ({ edits }) => edits.click(first, undefined),
      'Open Bank',
    ],
    ['of what the editor shows', bank, { ...pin, seen: () => bank }, () => {}, ''],
    [
      'of the same command with other values',
      byMap('Tuba_P'),
      { ...pin, seen: () => byMap('Home_P') },
      () => {},
      'travel_to_map',
    ],
    [
      'of a label given elsewhere',
      entry('open_bank', 'Safe'),
      { ...pin, seen: () => bank },
      () => {},
      'Safe',
    ],
    ['of nothing', null, pin, () => {}, ''],
    ['of a page with news', bank, pageClearing(menuOf(), 0), () => {}, 'Open Bank'],
  ])('%s asks about "%s"', async (_, held, edit, before, label) => {
    const page = connect(menuOf([held]));
    before(page);
    // The answer is no, so an edit that asks must send nothing, and one that doesn't ask must
    // still send once.
    await page.make(edit, false);
    expect(page.asked).toEqual(label ? [`The game’s menu has this here now: ${label}. Replace it?`] : []);
    expect(page.sent).toHaveLength(label ? 0 : 1);
  });

  it('asks whoever pins twice with one click', async () => {
    const page = connect(menuOf([bank]));
    page.edits.click(first, bank);
    await page.make(pin);
    // The first pin used up the click, so the slot's content counts as unseen again and this one
    // has to ask.
    await page.make(pin);
    expect(page.asked).toHaveLength(1);
  });
});

it('makes each edit on the menu as the edits before it leave it, also while the game is paused', async () => {
  const { game, sent, read, make } = connect(menuOf([entry('open_bank'), entry('max_sdu')]));
  game.waiting = 1;
  const equip = sliderEdit(0, true);
  // Reads the game's own menu, which still holds the bank command, so that clearing the slot
  // raises no question.
  const seen = (place: typeof first) => slotAt(game.menu, place);
  // All three are started without waiting for one another. The queue keeps them in the order of
  // the calls, which is why the slider edit is the third one sent.
  await Promise.all([
    make({ ...slotEdit(first, ''), seen }),
    make(slotEdit({ page: 1, slot: 1 }, 'give_currency', 'Pay', { amount: 5 })),
    make(equip),
  ]);
  // The slider edit sends the whole menu. Built from the game's unchanged pages, it would bring
  // back the cleared slot and lose the new one.
  const written = { layout: sent[2] } as QuickMenuSnapshot;
  expect([first, second, { page: 1, slot: 1 }].map((place) => slotAt(written, place)?.action)).toEqual([
    undefined,
    'max_sdu',
    'give_currency',
  ]);
  // Slot 1 of that page is taken by the open edit, although the game's own menu has no such page
  // yet.
  expect(freePlace(await read(), 1)).toEqual({ page: 1, slot: 0 });
  // Once it goes on, its own menu counts.
  game.waiting = 0;
  // With no open edits left, the very same object comes back, not a copy.
  expect(await read()).toBe(game.menu);
});

it('makes an edit although the one before it has failed', async () => {
  const { sent, edits, make } = connect(menuOf());
  // Made on the same edits as the next one, because the queue belongs to them. Its own `send`
  // records nothing, so the one entry at the end is the second edit's.
  const failing = edits.make(slotEdit(first, 'open_bank'), {
    read: () => Promise.reject(new Error('No game.')),
    mayReplace: async () => true,
    send: async () => undefined,
    isOpen: () => false,
  });
  // Queued before the failure is awaited, so that it really stands behind the failing edit. The
  // caller gets the error, but the queue swallows it and goes on.
  const next = make(slotEdit(second, 'open_bank'));
  await expect(failing).rejects.toThrow('No game.');
  await next;
  expect(sent).toHaveLength(1);
});
