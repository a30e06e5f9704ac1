import { appendFileSync } from 'node:fs';
import type { BrowserContext } from '@playwright/test';

/** An interface text in English, and the id of the element around it. */
export type ShownText = [text: string, place: string];

interface RecordedWindow {
  QeltTranslateUi?: { audit(root: Node): { source: string }[] };
  keepShownTexts(texts: ShownText[]): void;
}

/** Adds every interface text that the pages of a browser show, however briefly, as a line of JSON to a file. */
export async function recordShownTexts(context: BrowserContext, file: string): Promise<void> {
  await context.exposeFunction('keepShownTexts', (texts: ShownText[]) =>
    appendFileSync(file, texts.map((text) => `${JSON.stringify(text)}\n`).join('')),
  );
  await context.addInitScript(watchTexts);
}

/** Runs in each page and frame. */
function watchTexts(): void {
  const page = window as unknown as RecordedWindow;
  const seen = new Set<string>();
  const record = (changes: MutationRecord[]) => {
    if (!page.QeltTranslateUi) return;
    const changed = changes.flatMap(({ target, addedNodes, type }) =>
      type === 'childList' ? [...addedNodes] : target,
    );
    const fresh: ShownText[] = [];
    for (const node of seen.size ? new Set(changed) : [document.body]) {
      const place = node.parentElement?.closest('body [id]')?.id ?? location.pathname;
      if (node !== document.body && !node.parentElement?.closest('body')) continue;
      for (const { source } of page.QeltTranslateUi.audit(node)) {
        if (!seen.has(source)) fresh.push([source, place]);
        seen.add(source);
      }
    }
    if (fresh.length) page.keepShownTexts(fresh);
  };
  new MutationObserver(record).observe(document, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['title', 'placeholder', 'aria-label', 'data-translated'],
  });
}
