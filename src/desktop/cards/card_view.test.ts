// @vitest-environment happy-dom

import { beforeEach, expect, it, vi } from 'vitest';
import { make } from '../../shared/dom/elements';
import { fillBl4ItemCard } from './card_fill';
import { QELTItemCards } from './card_view';
import { bindSavedCardTitle } from './lazy_tiles';
import { resolveOfflineCardMap } from './offline_cards';

const { show, catalogImage, clearCatalog } = QELTItemCards;
/**
 * Elements go into the page because a card that is not connected counts as gone and gets no
 * picture.
 */
const place = () => document.body.appendChild(make('div'));
const serials = (count: number) => Array.from({ length: count }, (_, at) => `@U${at}`);

beforeEach(() => {
  document.body.replaceChildren(make('pre', { id: 'activityOutput' }));
  // Catalogue answers are remembered between lookups, so those of one test would spare the next
  // its calls.
  clearCatalog();
});

it('asks the catalogue once for cards that come together, and again only after a failure', async () => {
  const itemCardImages = vi.fn().mockRejectedValueOnce(new Error('Offline.'));
  itemCardImages.mockResolvedValue({ items: [{ serial: '@Ua', image: 'a.png' }] });
  window.qelt = { itemCardImages };
  const lookUp = () => Promise.all(['@Ua', '@Ub', '@Ua'].map(catalogImage));
  expect(await lookUp()).toEqual([undefined, undefined, undefined]);
  await lookUp();
  expect((await lookUp()).map((found) => found?.image)).toEqual(['a.png', undefined, 'a.png']);
  expect(itemCardImages.mock.calls).toEqual([[['@Ua', '@Ub']], [['@Ua', '@Ub']]]);
});

it('has the game work on eight cards at most, and drops a card that was filled anew', async () => {
  // Holds one function per question the host has yet to answer, so its length tells how many jobs
  // are at work.
  const answers: (() => void)[] = [];
  const nativeItemPreview = (serial: string) =>
    new Promise((resolve) => answers.push(() => resolve({ ok: false, message: `No ${serial}.` })));
  window.qelt = { nativeItemPreview };
  const cards = serials(9).map((serial) => show(place(), { serial, name: 'Bell' }));
  expect(cards[8]!.textContent).toBe('BellItemLoading item card…');
  await vi.waitFor(() => expect(answers).toHaveLength(8));
  // The first card's old question is still open here; its answer must not touch the new content.
  show(cards[0]!, { serial: 'no code', name: 'Mine' });
  for (const answer of answers.splice(0)) answer();
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  answers[0]!();
  await Promise.all(cards.map((card) => card.cardRequest));
  expect(cards[0]!.textContent).toBe('MineItemCard unavailable for this code · original preserved');
  expect(cards[8]!.textContent).toContain('No @U8.');
});

it('asks again for a picture once the host is no longer silent', async () => {
  const nativeItemPreview = vi.fn().mockRejectedValueOnce(new Error('The line is gone.'));
  nativeItemPreview.mockResolvedValue({ ok: false, message: 'No game.' });
  window.qelt = { nativeItemPreview };
  const card = show(place(), { serial: '@Ua' });
  // The rejected call counts as silence and is repeated. The second reply is a refusal, which is
  // final, and its message becomes the caption.
  await vi.waitFor(() => expect(card.textContent).toContain('No game.'));
});

it('asks a silent host less and less often, however many cards wait', async () => {
  vi.useFakeTimers();
  const nativeItemPreview = vi.fn().mockRejectedValue(new Error('The line is gone.'));
  window.qelt = { nativeItemPreview };
  for (const serial of serials(6)) show(place(), { serial });
  await vi.advanceTimersByTimeAsync(30_000);
  const asked = nativeItemPreview.mock.calls.length;
  // Six cards may be asked for in at most seven rounds during the first 30 seconds, and in one
  // more round during the next 30. Fake timers make the pauses pass at once.
  expect(asked).toBeLessThanOrEqual(6 * 7);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(nativeItemPreview.mock.calls.length - asked).toBeLessThanOrEqual(6);
  vi.useRealTimers();
});

it("resolves serials in the host's portions, past one that fails", async () => {
  // The reply names each serial with an added "!", so that the serial asked for and the one
  // answered can be told apart in the map.
  const serialCardResolve = vi.fn(async ({ serials: asked }: { serials: string[]; clearCache?: boolean }) => {
    if (asked.includes('@U40')) throw new Error('Crashed.');
    return {
      ok: true,
      cards: asked.map((serial) => ({ ok: true, serial: `${serial}!`, card: { level: 1 } })),
    };
  });
  window.qelt = { serialCardResolve };
  const cards = await resolveOfflineCardMap([...serials(85), ' @U1 ', 'word']);
  const calls = serialCardResolve.mock.calls.map(([call]) => `${call.serials.length} ${call.clearCache}`);
  expect(calls).toEqual(['40 true', '40 false', '5 false']);
  expect(['@U0', '@U40', '@U84', '@U84!'].map((serial) => cards.has(serial))).toEqual([
    true,
    false,
    true,
    true,
  ]);
});

it("keeps the game's name for an item in its title beside the user's own, also after the list is drawn anew", () => {
  const item = { serial: '@Ua', name: 'Mine' };
  const [tile, title, later] = [place(), place(), place()];
  const report = (serial: string) =>
    tile.dispatchEvent(
      new CustomEvent('qelt-card-name', { detail: { serial, name: 'Bell', source: 'Game card' } }),
    );
  bindSavedCardTitle(tile, title, item, '1. ');
  // Differs from the item's serial only in case, and so belongs to another item.
  report('@UA');
  expect(title.textContent).toBe('1. Mine');
  report('@Ua');
  // A new tile and title, with no further report: the name must come from what was remembered for
  // the serial.
  bindSavedCardTitle(place(), later, item);
  expect([title.textContent, later.textContent]).toEqual(['1. Bell · Mine', 'Bell · Mine']);
  expect(later.title).toBe('Game card name\nSaved label: Mine');
});

it('gives up a tile’s card page that has not drawn in time, and keeps one that has', ({ onTestFinished }) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  window.qelt = {};
  Object.assign(window, { QELT_CARD_PAGE_URL: 'about:blank' });
  const tiles = [place(), place()];
  for (const tile of tiles) {
    tile.className = 'saved-item-card';
    fillBl4ItemCard(tile, { item_type: 'Shield', name: 'Mine' });
  }
  // The page at about:blank never reports a drawing, so the mark is set by hand for the second
  // tile.
  tiles[1]!.querySelector('iframe')!.dataset.rendered = 'true';
  vi.advanceTimersByTime(8000);
  // After 8 seconds the unmarked frame is gone, and the first tile is left with the text drawn
  // from its entry.
  expect(tiles.map((tile) => tile.querySelectorAll('iframe').length)).toEqual([0, 1]);
  expect(tiles[0]!.textContent).toBe('MineShield');
});
