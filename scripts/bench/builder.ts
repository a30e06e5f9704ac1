/*
 * Measures the slowest reaction of the item builder to clicks on parts, for a weapon and a class
 * mod, and to letters typed in Quick Access. Each item is opened and given a composition before
 * the clock runs. The two timing functions are sent to the browser as text, so they can use their
 * arguments and what the page has, but nothing else of this module. A click is timed up to the new
 * layout, a keystroke only for the script that it runs.
 */
import { openRoot } from '../../tests/editor_builder_page';
import type { Figure } from '../bench';
import { openLargeBuilder, withLivePage } from '../live_page';

export const title = 'The item builder on large game data, in a browser';

const RUNS = 15;

export function run(): Promise<Figure[]> {
  return withLivePage(async (page, simulator) => {
    await openLargeBuilder(page, simulator, 'Vuzed Item Builder');
    const figures: Figure[] = [];
    for (const [name, rootKey, composition, slot, sections] of [
      ['weapon', 'jak_sg', 'comp_05_legendary_papertiger', 'magazine', ['Weapons', 'Shotgun']],
      ['class mod', 'classmod_dark_siren', 'comp_05_legendary_tuba', 'class_mod_body', ['ClassMods']],
    ] as const) {
      const card = await openRoot(page, rootKey, ...sections);
      await card.locator(`[data-part-key="${composition}"]`).click();
      const times = await card.evaluate(timeClicks, { slot, runs: RUNS });
      const slowest = Math.max(...times);
      figures.push({
        name: `slowest click on a part of a ${name}, to card and line`,
        value: slowest,
        unit: 'ms',
        limit: 100,
      });
    }
    const field = page.locator('#uniqueQuickAccessPanel input');
    await field.focus();
    const keystrokes = await field.evaluate(timeKeystrokes, 'legendary_pa');
    figures.push({
      name: 'slowest keystroke in Quick Access',
      value: Math.max(...keystrokes),
      unit: 'ms',
      limit: 16,
    });
    return figures;
  });
}

/** Picks parts of a slot and takes them back; each time until the page is laid out again. */
async function timeClicks(card: Element, { slot, runs }: { slot: string; runs: number }): Promise<number[]> {
  const times: number[] = [];
  for (let run = 0; run < runs; run++) {
    // Begins at a fresh frame, so that painting after the last click isn't counted in this one.
    await new Promise(requestAnimationFrame);
    // Looked up anew for each run, since a click may make the card draw its parts again and leave
    // old elements detached.
    const parts = [...card.querySelectorAll<HTMLElement>(`.dep-item[data-table-name="${slot}"]`)];
    // Picking and taking back alternate. In a slot that starts empty, run 0 picks part 0, run 1
    // finds it selected and clicks it again, and run 2 picks part 2 >> 1 = 1. The remainder starts
    // over when the slot has fewer parts than that.
    const part =
      parts.find(({ classList }) => classList.contains('selected')) ?? parts[(run >> 1) % parts.length]!;
    const start = performance.now();
    part.click();
    // Asking for a size makes the browser finish style and layout at once, which brings them into
    // the measured time.
    card.getBoundingClientRect();
    times.push(performance.now() - start);
  }
  return times;
}

function timeKeystrokes(field: HTMLInputElement, text: string): number[] {
  return [...text].map((letter) => {
    field.value += letter;
    const start = performance.now();
    // Listeners run before dispatchEvent returns, so their whole synchronous work is timed. The
    // event doesn't bubble: a listener for bubbling events further up would not hear it.
    field.dispatchEvent(new Event('input'));
    return performance.now() - start;
  });
}
