import type { Frame, Page } from '@playwright/test';

/**
 * The interface labels, of the page as it is shown now or of a part of it, that can't be read whole: each with what
 * happens to it and where it stands. Data may be shortened, and what scrolling brings into view is not cut off.
 */
export function cutOffLabels(page: Page | Frame, root = 'body'): Promise<string[]> {
  return page.evaluate(findCutOffLabels, root);
}

/** Runs in the page, so it brings along all that it needs. */
function findCutOffLabels(root: string): string[] {
  const DATA = 'script, style, pre, code, textarea, select, [data-i18n-skip]';
  const CONTROL =
    'button, label, summary, th, h1, h2, h3, h4, [role="tab"], [role="button"], [class*="chip"]';
  /** Rounding, and letters that lean out (px). */
  const SLACK = 1.5;
  const SELECT_ARROW = 16;
  const { body, documentElement: html } = document;

  const ancestors = (element: Element | null): Element[] =>
    element && element !== html ? [element, ...ancestors(element.parentElement)] : [];
  const isShown = (element: Element) =>
    element.checkVisibility({ visibilityProperty: true, opacityProperty: true }) &&
    // Folded away, or there for screen readers only.
    !ancestors(element).some((outer) => {
      const { width, height } = outer.getBoundingClientRect();
      return Math.min(width, height) <= 1 && getComputedStyle(outer).overflow !== 'visible';
    });
  const outSideways = (text: DOMRect, box: DOMRect) =>
    text.left < box.left - SLACK || text.right > box.right + SLACK;
  // A font's box is taller than its letters.
  const outUpOrDown = (text: DOMRect, box: DOMRect) =>
    text.top + text.height / 4 < box.top || text.bottom - text.height / 4 > box.bottom;

  const faultOf = (line: DOMRect, element: Element): string | undefined => {
    const control = element.closest(CONTROL);
    let scrollsSideways = false;
    let scrollsDown = false;
    for (const outer of ancestors(element)) {
      const { overflowX, overflowY, position, display } = getComputedStyle(outer);
      const box = outer.getBoundingClientRect();
      if (display === 'contents' || display === 'inline') continue;
      // A box that only means to scroll up and down gets "auto" for both ways; a label must fit its width.
      scrollsSideways ||=
        /auto|scroll/.test(overflowX) &&
        (outer.scrollHeight <= outer.clientHeight + 1 || !!element.closest('table'));
      scrollsDown ||= /auto|scroll/.test(overflowY);
      const sideways = !scrollsSideways && outSideways(line, box);
      const upOrDown = !scrollsDown && outer !== body && outUpOrDown(line, box);
      if ((sideways && overflowX !== 'visible') || (upOrDown && overflowY !== 'visible')) return 'clipped';
      if (outer === control && (sideways || upOrDown)) return 'spills out';
      if (position === 'fixed') break;
    }
    const beyondPage = line.right + scrollX > html.clientWidth + SLACK || line.left + scrollX < -SLACK;
    return beyondPage && !scrollsSideways ? 'beyond the page' : undefined;
  };

  const choiceFault = (select: HTMLSelectElement, text: string): string | undefined => {
    const style = getComputedStyle(select);
    const pen = document.createElement('canvas').getContext('2d')!;
    pen.font = `${style.fontWeight} ${style.fontSize} ${style.fontFamily}`;
    const padding = Number.parseFloat(style.paddingLeft) + Number.parseFloat(style.paddingRight);
    const room = select.clientWidth - padding - (style.appearance === 'none' ? 0 : SELECT_ARROW);
    const lines = style.whiteSpace === 'normal' ? text.split(' ') : [text];
    if (lines.some((line) => pen.measureText(line).width > room + SLACK)) return 'clipped';
    return faultOf(select.getBoundingClientRect(), select.parentElement!);
  };
  const isInterfaceChoice = (select: HTMLSelectElement, option: HTMLOptionElement) => {
    const listsData = select.matches('[data-i18n-skip]') || html.dataset.qeltLanguageSurface === 'editor';
    if (option.matches('[data-i18n-ui]')) return true;
    return !option.closest('[data-i18n-skip=""]') && (!listsData || option.value === '');
  };

  /** Whether a line ends in the middle of a word, without a hyphen. */
  const hasBrokenWord = (text: Node) => {
    if (getComputedStyle(text.parentElement!).hyphens === 'auto') return false;
    const word = document.createRange();
    return [...text.nodeValue!.matchAll(/\p{L}+/gu)].some(({ index, 0: { length } }) => {
      word.setStart(text, index);
      word.setEnd(text, index + length);
      return new Set([...word.getClientRects()].map(({ top }) => top)).size > 1;
    });
  };

  const found = new Set<string>();
  const report = (fault: string | undefined, text: string, element: Element) => {
    const place = `#${element.closest('[id]')?.id ?? ''} ${[element.localName, ...element.classList].join('.')}`;
    if (fault) found.add(`${fault}: "${text.replace(/\s+/g, ' ').trim()}" in ${place}`);
  };
  const within = document.querySelector(root)!;
  const texts = document.createTreeWalker(within, NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    const element = node.parentElement!;
    const isData = element.closest(`${DATA}, [data-i18n-ui]`)?.matches(`${DATA}, option`);
    if (!/\p{L}{2}/u.test(node.nodeValue!) || isData || !isShown(element)) continue;
    range.selectNodeContents(node);
    const lines = [...range.getClientRects()];
    report(lines.map((line) => faultOf(line, element)).find(Boolean), node.nodeValue!, element);
    if (lines.length > 1 && hasBrokenWord(node)) report('broken', node.nodeValue!, element);
  }
  for (const select of within.querySelectorAll('select')) {
    const option = select.selectedOptions[0];
    if (!option || select.multiple || select.size > 1 || !isShown(select)) continue;
    if (isInterfaceChoice(select, option)) report(choiceFault(select, option.text), option.text, select);
  }
  return [...found];
}
