/*
 * Measures the slowest reactions of the Modded builder: loading an item of 60 parts, opening the
 * drop-down of each slot, and typing in the search of all parts. Three codes are loaded in turn,
 * and the last one stays for the other two measurements. One function, run in the page, times both
 * clicks and letters up to the new layout. Each figure is the worst case and not a middle.
 */
import type { Figure } from '../bench';
import { openLargeBuilder, withLivePage } from '../live_page';

export const title = 'The Modded builder on large game data, in a browser';

/** How long a user takes at the least from seeing an item's slots to opening the catalogue. */
const GLANCE = 1500;

/**
 * {6} to {35}.
 */
const ownParts = Array.from({ length: 30 }, (_, at) => `{${at + 6}}`);
/**
 * Fifteen prefixes, each used twice with different numbers: the list starts with {2:8}, comes back
 * to 2 with {2:23} and ends with {16:37}. No part occurs twice.
 */
const foreignParts = Array.from({ length: 30 }, (_, at) => `{${(at % 15) + 2}:${at + 8}}`);
/**
 * A different seed makes each code a new text, so that no loading repeats the one before.
 */
const itemOf = (seed: number) => `18, 0, 1, 50| 2, ${seed}|| ${[...ownParts, ...foreignParts].join(' ')}|`;

export function run(): Promise<Figure[]> {
  return withLivePage(async (page, simulator) => {
    await openLargeBuilder(page, simulator, 'Modded Item Builder');
    const [loads, openings, keystrokes]: [number[], number[], number[]] = [[], [], []];
    for (const seed of [1, 2, 3]) {
      await page.getByLabel('Paste Existing Item Code').fill(itemOf(seed));
      loads.push(await page.locator('#mi_parseSerialBtn').evaluate(timeAction, null));
      // Counted from 0, so this is the 41st picked line. Waiting for it lets the item show before
      // the next code is filled in.
      await page.locator('.mi-slot-picked-line').nth(40).waitFor();
    }
    await page.waitForTimeout(GLANCE);
    // The list is taken once and doesn't wait for further triggers, so the slots have to be there
    // by now.
    for (const trigger of await page.locator('.mi-slot-cand-dropdown-trigger').all()) {
      // Scrolling is done beforehand, so that it isn't part of the measured time.
      await trigger.scrollIntoViewIfNeeded();
      openings.push(await trigger.evaluate(timeAction, null));
    }
    // The letters add up in the field, from "p" to "part ba {1", so each search is narrower than
    // the last or equal to it.
    for (const letter of 'part ba {1')
      keystrokes.push(await page.locator('.mi-cross-search').evaluate(timeAction, letter));
    const figure = (name: string, times: number[], limit: number): Figure => ({
      name,
      value: Math.max(...times),
      unit: 'ms',
      limit,
    });
    return [
      figure('slowest loading of an item of 60 parts', loads, 200),
      figure('slowest opening of a drop-down', openings, 100),
      figure('slowest keystroke in the catalogue of all parts', keystrokes, 100),
    ];
  });
}

/** The time from a click, or a typed letter, until the page is laid out again. */
async function timeAction(control: HTMLInputElement, letter: string | null): Promise<number> {
  // Starts at a fresh frame, clear of painting left over from the action before.
  await new Promise(requestAnimationFrame);
  const start = performance.now();
  if (letter === null) control.click();
  else {
    control.value += letter;
    control.dispatchEvent(new Event('input'));
  }
  // Forces the layout that the action made necessary, so that it falls within the time.
  control.getBoundingClientRect();
  return performance.now() - start;
}
