import type { Page, Request } from '@playwright/test';
import { delay } from '../src/shared/time';

/** From one half of a double click to the other, in milliseconds. */
const HALF = 160;
/** A page that has begun nothing for so long has come to rest, in milliseconds. */
const REST = 400;
/** What pages ask all the time, to see whether something has changed. */
const WATCHING = /\/(status|quick_menu)\b|"action":"\w+_status"|"bridgeRequest","args":\[\{(?!.*"payload")/;

const CONTROLS = 'button, summary, input:is([type=checkbox], [type=radio])';
const FIELDS =
  ':is(input:is(:not([type]), [type=text], [type=search], [type=number]), textarea):not([readonly])';

declare global {
  interface Window {
    /** The parts in sight by their names. Those of the same name are counted. */
    inSight(selector: string): Map<string, HTMLInputElement>;
  }
}

/** Runs in a page before its own scripts. */
function look([place, passedOver]: string[]): void {
  window.inSight = (selector) => {
    const found = new Map<string, HTMLInputElement>();
    for (const part of document.querySelectorAll<HTMLInputElement>(`${place} :is(${selector})`)) {
      const { width, height } = part.getBoundingClientRect();
      if (!part.checkVisibility({ visibilityProperty: true }) || Math.min(width, height) < 5) continue;
      if (part.matches(':disabled') || part.closest(passedOver!)) continue;
      const name = part.textContent.trim().replace(/\s+/g, ' ') || part.ariaLabel || part.id;
      let count = 1;
      while (found.has(`${name} ${count}`)) count++;
      found.set(`${name} ${count}`, part);
    }
    return found;
  };
}

/** The hands of a user at one place of a page. */
export class Hands {
  private readonly open = new Set<Request>();
  private latest = 0;

  private constructor(readonly page: Page) {
    const note = (request: Request) => {
      if (!WATCHING.test(`${request.url()} ${request.postData()}`)) this.latest = Date.now();
    };
    const end = (request: Request) => {
      if (this.open.delete(request)) note(request);
    };
    page.on('request', (request) => {
      // The PC answers this one when it has news.
      if (request.url().includes('/host/events')) return;
      this.open.add(request);
      note(request);
    });
    page.on('requestfinished', end);
    page.on('requestfailed', end);
  }

  /** For a page that is not open yet. The selectors tell where the user works, and what he leaves alone there. */
  static async on(page: Page, place: string, passedOver: string): Promise<Hands> {
    await page.addInitScript(look, [place, passedOver]);
    return new Hands(page);
  }

  controls = () => this.page.evaluate((selector) => [...window.inSight(selector).keys()], CONTROLS);

  fields = () =>
    this.page.evaluate((selector) => {
      const fields = [...window.inSight(selector)];
      return fields.map(([name, { inputMode }]) => ({ name, isNumber: /numeric|decimal/.test(inputMode) }));
    }, FIELDS);

  valueOf = (field: string) =>
    this.page.evaluate(([selector, name]) => window.inSight(selector!).get(name!)?.value, [FIELDS, field]);

  /**
   * Clicks on the middle of a control; false when it is out of sight. The second half of a double click hits whatever
   * lies there by then.
   */
  async press(control: string, clicks: 1 | 2): Promise<boolean> {
    const middle = await this.page.evaluate(
      async ([selector, name]) => {
        const part = window.inSight(selector!).get(name!);
        if (!part) return undefined;
        part.scrollIntoView({ block: 'center', behavior: 'instant' });
        await new Promise(requestAnimationFrame);
        const { left, top, width, height } = part.getBoundingClientRect();
        return { x: left + width / 2, y: top + height / 2 };
      },
      [CONTROLS, control],
    );
    if (!middle) return false;
    const { mouse } = this.page;
    await Promise.all([mouse.click(middle.x, middle.y), clicks === 2 && delay(HALF)]);
    if (clicks === 2) {
      await mouse.down({ clickCount: 2 });
      await mouse.up({ clickCount: 2 });
    }
    return true;
  }

  /** Types into a field for so many milliseconds, then presses Enter; false when the field is out of reach. */
  async type(field: string, text: string, duration = 0): Promise<boolean> {
    const reached = await this.page.evaluate(
      ([selector, name]) => {
        const part = window.inSight(selector!).get(name!);
        if (!part || document.querySelector('dialog:modal')) return false;
        part.scrollIntoView({ block: 'center', behavior: 'instant' });
        part.focus();
        part.click();
        part.select();
        return true;
      },
      [FIELDS, field],
    );
    if (!reached) return false;
    await this.page.keyboard.type(text, { delay: duration / text.length });
    await this.page.keyboard.press('Enter');
    return true;
  }

  /** Cancels the questions that are open, and answers whether there was one. */
  async cancelQuestions(): Promise<boolean> {
    const question = this.page.locator('dialog:modal');
    let asked = false;
    while (await question.count()) {
      asked = true;
      await this.page.keyboard.press('Escape');
      await delay(50);
    }
    return asked;
  }

  /** Waits until nothing is under way any more, and cancels what the page asks; answers whether it did. */
  async settle(): Promise<boolean> {
    let asked = false;
    this.latest = Date.now();
    for (;;) {
      await delay(50);
      if (this.open.size || Date.now() - this.latest < REST) continue;
      if (await this.cancelQuestions()) {
        asked = true;
        this.latest = Date.now();
      } else if (!(await this.page.locator('[aria-busy=true]').count())) return asked;
    }
  }
}
