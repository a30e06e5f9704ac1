import { all, make, maybeById } from '../shared/dom/elements';
import { readStoredText, writeStoredText } from '../shared/platform/storage';
import { publish } from '../shared/publish';
import { catalogue, isLoaded, loadTexts, REVIEWED_KEYS } from './catalogue';
import { isLocale, LANGUAGE_NAMES, LOCALES, type Locale } from './locales';
import { isRowKey, ROW_KEYS, type RowKey, rowText } from './rows';

/** What the language needs to know about its page. */
interface LanguagePage {
  /** The way from the page to the site root, where the languages lie. */
  siteRoot: string;
  /** Posts to the page's partner, at its known origin: the editor in the frame, or the page around the editor. */
  post?: (message: object) => void;
}

const STORED_LANGUAGE = 'qelt.ui.language.v1';
const READY = 'qelt-ui-language-ready';
const CHANGED = 'qelt-ui-language';

/** Which elements take which built-in row. */
const BOUND: Record<string, RowKey> = {
  afkStart: 'start',
  afkMobileStart: 'start',
  afkStop: 'stop',
  afkMobileStop: 'stop',
  afkShiftOpen: 'openShift',
  afkShiftClose: 'closeShift',
  afkCloseShift: 'restore',
  walkthroughHeaderBtn: 'walkthroughs',
  afkWalkthroughBtn: 'afkWalkthrough',
  afkPull: 'pull',
  afkLoadBookmarks: 'refresh',
  afkAddBookmarks: 'addPool',
  afkAddGuaranteedBookmarks: 'addFixed',
  bookmarkCreateFolderBtn: 'createFolder',
  bookmarkMoveFolderBtn: 'moveFolder',
};

/** Inputs whose enclosing label takes a row. */
const BOUND_LABELS: Record<string, RowKey> = {
  afkAutoAccept: 'auto_accept',
  afkAutoKick: 'auto_kick',
  afkCleanupRewards: 'cleanup_rewards',
  afkCount: 'count',
  afkRandomCount: 'count',
};

let language: Locale = 'en';
let page: LanguagePage = { siteRoot: '' };

/** The language that the page shows. */
export function currentLanguage(): Locale {
  return language;
}

/** A built-in text by its key, with `{name}` replaced by the value of that name. */
export function t(key: string, values: Record<string, unknown> = {}): string {
  const text = isRowKey(key) ? rowText(key, language) : key;
  return text.replace(/\{(\w+)\}/g, (placeholder, name) =>
    Object.hasOwn(values, name) ? String(values[name]) : placeholder,
  );
}

/** Changes the language of this page and of those that follow it. Anything but a known code is ignored. */
export function setLanguage(code: unknown): void {
  if (!isLocale(code)) return;
  writeStoredText(STORED_LANGUAGE, code);
  adopt(code);
}

function adopt(code: Locale): void {
  language = code;
  showLanguage();
  if (editorView()) page.post?.({ type: CHANGED, language });
}

/** Shows another window's choice and stores nothing: two pages that did would set each other's language for ever. */
function follow(code: unknown): void {
  if (isLocale(code) && code !== language) adopt(code);
}

/** Shows the current language: at once, or when its texts have been loaded for the first time. */
function showLanguage(): void {
  const show = () => {
    applyRows();
    window.dispatchEvent(new Event('qelt-language-change'));
  };
  if (isLoaded(language)) show();
  else void loadTexts(language, page.siteRoot).then(show);
}

/** Starts the interface language of a page: reads the choice, binds the built-in rows, follows other views. */
export function startLanguage(ownPage: LanguagePage = { siteRoot: '' }): void {
  page = ownPage;
  const stored = readStoredText(STORED_LANGUAGE);
  language = isLocale(stored) ? stored : 'en';
  bindRows();
  for (const select of languageSelectors()) {
    select.replaceChildren(
      ...LOCALES.map((code) => make('option', { value: code, lang: code, text: LANGUAGE_NAMES[code] })),
    );
    select.addEventListener('change', () => setLanguage(select.value));
  }
  publishLanguage();
  window.addEventListener('message', obeyMessage);
  if (isEmbeddedEditor()) page.post?.({ type: READY });
  window.addEventListener('storage', ({ key }) => {
    if (key !== STORED_LANGUAGE) return;
    // The event may be older than the latest choice.
    const code = readStoredText(STORED_LANGUAGE);
    if (isLocale(code)) follow(code);
    else setLanguage('en');
  });
  applyRows();
  if (!isLoaded(language)) showLanguage();
}

function publishLanguage(): void {
  Object.defineProperty(window, 'QeltLanguageCatalog', { get: catalogue, configurable: true });
  publish({
    QeltReviewedLanguageKeys: REVIEWED_KEYS,
    qeltI18n: {
      t,
      setLanguage,
      apply: applyRows,
      locales: LOCALES,
      get rows() {
        return Object.fromEntries(ROW_KEYS.map((key) => [key, LOCALES.map((code) => rowText(key, code))]));
      },
      get language() {
        return language;
      },
    },
  });
}

function languageSelectors(): HTMLSelectElement[] {
  return all<HTMLSelectElement>('select[data-language-selector]');
}

function applyRows(): void {
  document.documentElement.lang = language;
  for (const element of all('[data-i18n]')) element.textContent = t(element.dataset.i18n!);
  for (const select of languageSelectors()) select.value = language;
}

function editorView(): Window | null | undefined {
  return maybeById<HTMLIFrameElement>('editorFrame')?.contentWindow;
}

function isEmbeddedEditor(): boolean {
  return document.documentElement.dataset.qeltLanguageSurface === 'editor' && window.parent !== window;
}

/** The editor view asks its host for the language, and takes it from nobody else. */
function obeyMessage({ data, source }: MessageEvent): void {
  if (!source) return;
  if (data?.type === READY && source === editorView()) page.post?.({ type: CHANGED, language });
  if (data?.type === CHANGED && isEmbeddedEditor() && source === window.parent) follow(data.language);
}

function bindRows(): void {
  for (const [id, key] of Object.entries(BOUND)) bind(maybeById(id), key);
  for (const input of all('[data-afk-boost], [data-afk]')) {
    const boost = input.dataset.afkBoost || input.dataset.afk || '';
    const key = input.closest('.afk-amount') ? `${boost}_amount` : boost;
    if (isRowKey(key)) bindLabel(input, key);
  }
  for (const [id, key] of Object.entries(BOUND_LABELS)) bindLabel(maybeById(id), key);
  for (const id of ['bookmarkGroup', 'bookmarkFolderPath']) {
    bind(document.querySelector<HTMLElement>(`label[for="${id}"]`), 'folder');
  }
  for (const option of all<HTMLOptionElement>('#afkMode option, #afkLootMode option')) {
    bind(option, option.value === 'all' ? 'all' : 'random');
  }
}

function bind(element: HTMLElement | null, key: string): void {
  if (element) element.dataset.i18n = key;
}

/** Binds the words of the label around an input, and leaves the input in its place. */
function bindLabel(input: HTMLElement | null, key: string): void {
  for (const node of [...(input?.closest('label')?.childNodes ?? [])]) {
    if (node.nodeType === Node.TEXT_NODE && node.textContent!.trim()) {
      const words = make('span');
      bind(words, key);
      node.replaceWith(words);
    }
  }
}
