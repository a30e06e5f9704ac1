/** The attributes that hold interface texts. */
export const ATTRIBUTES = ['title', 'placeholder', 'aria-label'] as const;

/** Marks interface texts: within data, and where every piece of a line is one. */
export const INTERFACE = '[data-i18n-ui]';

/** Where game data and the user's own texts stand. */
const DATA = `
  script, style, pre, code, iframe, [contenteditable="true"], [data-language-selector],
  [data-i18n-skip]:not([data-i18n-skip="options"])`;

/** A select that lists players, folders, places and the like; its label and its empty prompt are interface text. */
const DATA_SELECT = '[data-i18n-skip="options"]';

/** Whether an element begins a part of the page that holds data. */
export function isData(element: Element): boolean {
  return (element.matches(DATA) || isDataOption(element)) && !element.matches(INTERFACE);
}

/** Whether an element lies within data. The nearest mark decides. */
export function isInData(element: Element): boolean {
  const marked = element.closest(`${DATA}, ${INTERFACE}`);
  return (marked !== null && isData(marked)) || (isDataOption(element) && marked !== element);
}

/** Whether every piece of the texts in an element is interface text. */
export function isAllInterface(element: Element): boolean {
  return element.closest(`${DATA}, ${INTERFACE}`)?.matches(INTERFACE) ?? false;
}

/** Boxes for logs and whole pages. Their own tooltip and label say what they are for. */
const BOX = 'pre:not([data-i18n-skip]), iframe';

/** Whether the tooltip and label of an element are interface text; `data-i18n-skip="content"` says so of data. */
export function hasInterfaceAttributes(element: Element): boolean {
  if (element.getAttribute('data-i18n-skip') === 'content') return true;
  return !isInData(element.matches(BOX) ? element.parentElement! : element);
}

/** Inputs have no texts of their own, and marked elements take theirs from the built-in rows. */
export function hasOwnTexts(element: Element): boolean {
  return !element.matches('input, textarea, [data-i18n]');
}

/** The elements within data that have interface texts. */
export function interfaceWithin(data: Element): Element[] {
  return data.firstElementChild ? [...data.querySelectorAll(`${INTERFACE}, [data-i18n-skip="content"]`)] : [];
}

/** The key of a word that means two things: `data-i18n-sense="direction"` makes "Back" into "Back [direction]". */
export function keyInSense(text: string, element: Pick<Element, 'getAttribute'>): string {
  const sense = element.getAttribute('data-i18n-sense');
  return sense ? `${text.trim()} [${sense}]` : text;
}

/** Nearly all of the editor's options come from the game data, so there the others are marked. */
function isDataOption(element: Element): boolean {
  if (!(element instanceof HTMLOptionElement)) return false;
  const isEditor = document.documentElement.dataset.qeltLanguageSurface === 'editor';
  return isEditor || (element.value !== '' && element.closest(DATA_SELECT) !== null);
}
