import { publish } from '../shared/publish';
import { delay, nextFrame } from '../shared/time';
import { catalogue, isLoaded, textsOf } from './catalogue';
import { LOCALES } from './locales';
import {
  ATTRIBUTES,
  hasInterfaceAttributes,
  hasOwnTexts,
  INTERFACE,
  interfaceWithin,
  isAllInterface,
  isData,
  isInData,
  keyInSense,
} from './marks';
import { COUNT_FORMATS, holdsSerial, normalise, Phrases } from './phrases';
import { currentLanguage } from './runtime';

/** What the page's code wrote last, and what the translator left in its place. */
interface Memory {
  source: string;
  output: string;
}

/** One stretch of translating lasts this long (ms). Then the browser lays out what has changed, which takes longer. */
const STRETCH = 6;

/** A text that a page shows, and the catalogue's key for it; null when it has no translation. */
interface FoundText {
  source: string;
  key: string | null;
}

/** Keeps a page in the chosen language while the page's own code writes English. */
export class PageTranslator {
  private latestPhrases?: Phrases;
  private all?: { languages: number; phrases: Phrases };
  private readonly texts = new WeakMap<Node, Memory>();
  private readonly attributes = new WeakMap<Element, Map<string, Memory>>();
  private readonly observer = new MutationObserver((changes) => this.follow(changes));
  /** Nodes still to be visited, the next one last. */
  private waiting: Node[] = [];
  private working = false;
  /** The language of the latest walk over the whole page. */
  private applied = 'en';

  private get phrases(): Phrases {
    const texts = textsOf(currentLanguage());
    if (this.latestPhrases?.texts !== texts) this.latestPhrases = new Phrases(texts);
    return this.latestPhrases;
  }

  /** Translates the whole page, a long one in several stretches, and follows it from then on. */
  apply(): void {
    const language = isLoaded(currentLanguage()) ? currentLanguage() : 'en';
    // A page that has only ever been English is neither walked nor watched.
    if (language === 'en' && !this.latestPhrases) {
      this.tellProgress();
      return;
    }
    this.observer.observe(document.body, {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
      attributeFilter: [...ATTRIBUTES],
    });
    this.applied = language;
    this.waiting = [document.body];
    this.work();
  }

  /** The translation of a text that isn't on the page. */
  text(text: string): string {
    return currentLanguage() === 'en' ? normalise(text) : this.phrases.translate(normalise(text), true);
  }

  /** What the page's code wrote, whatever language is shown. */
  originalText(node: Node): string {
    if (node.nodeType !== Node.TEXT_NODE) {
      return [...node.childNodes].map((child) => this.originalText(child)).join('');
    }
    const memory = this.texts.get(node);
    const shown = node.nodeValue ?? '';
    return memory?.output === shown ? memory.source : shown;
  }

  /** Lists every interface text below a node with the key that covers it in a language that is loaded. */
  audit(root: Node = document.body): FoundText[] {
    const found = new Map<string, FoundText>();
    const known = this.phrasesOfAll();
    const add = (text: string) => {
      const source = normalise(text);
      const isClockTime = /^\d+[\d/.,: ]+[AP]M$/.test(source);
      if (found.has(source) || !/[A-Za-z]{2}/.test(source) || isClockTime || holdsSerial(source)) return;
      found.set(source, { source, key: known.keyOf(source) });
    };
    const visit = (node: Node) => {
      if (node.nodeType === Node.TEXT_NODE) add(this.originalText(node));
      if (!(node instanceof Element)) return;
      for (const name of hasInterfaceAttributes(node) ? ATTRIBUTES : []) {
        const shown = node.getAttribute(name);
        const memory = this.attributes.get(node)?.get(name);
        if (shown !== null) add(memory?.output === shown ? memory.source : shown);
      }
      if (isInData(node)) interfaceWithin(node).forEach(visit);
      else if (hasOwnTexts(node)) node.childNodes.forEach(visit);
    };
    if (root instanceof Element || showsInterface(root.parentElement)) visit(root);
    return [...found.values()];
  }

  /** The keys of all loaded languages, gathered anew when another has been loaded. */
  private phrasesOfAll(): Phrases {
    const languages = LOCALES.filter(isLoaded).length;
    if (this.all?.languages !== languages) {
      const keys = Object.keys(catalogue());
      this.all = { languages, phrases: new Phrases(new Map(keys.map((key) => [key, key]))) };
    }
    return this.all.phrases;
  }

  /** Visits what waits until the stretch is over; the rest follows in a later turn. */
  private work(): void {
    if (this.working) return;
    // What others changed before this stretch is not lost with the translator's own writes.
    this.queue(this.observer.takeRecords());
    const end = performance.now() + STRETCH;
    for (let count = 1; this.waiting.length; count++) {
      this.visit(this.waiting.pop()!);
      if (count % 64 === 0 && performance.now() > end) break;
    }
    this.observer.takeRecords();
    this.tellProgress();
    if (!this.waiting.length) return;
    this.working = true;
    void delay(0).then(() => {
      this.working = false;
      this.work();
    });
  }

  /** `data-translated` of the document names the language once all of the page is in it. */
  private tellProgress(): void {
    const { dataset } = document.documentElement;
    const state = this.waiting.length ? '' : this.applied;
    if (dataset.translated !== state) dataset.translated = state;
  }

  private follow(changes: MutationRecord[]): void {
    this.queue(changes);
    this.work();
  }

  private queue(changes: MutationRecord[]): void {
    const nodes = new Set<Node>();
    for (const { type, target, addedNodes } of changes) {
      if (type === 'childList') for (const node of addedNodes) nodes.add(node);
      else if (type === 'characterData') nodes.add(target);
      else if (hasInterfaceAttributes(target as Element)) this.renderAttributes(target as Element);
    }
    for (const node of [...nodes].reverse()) {
      const parent = node.parentElement;
      if (!parent || parent.closest('[data-i18n]')) continue;
      if (!isInData(parent)) this.waiting.push(node);
      else if (node instanceof Element) this.visitData(node);
    }
  }

  private visit(node: Node): void {
    if (node.nodeType === Node.TEXT_NODE) {
      if (node.parentElement) this.renderText(node);
      return;
    }
    if (!(node instanceof Element) || !node.isConnected) return;
    if (isData(node)) {
      this.visitData(node);
      return;
    }
    this.renderAttributes(node);
    if (!hasOwnTexts(node)) return;
    for (let child = node.lastChild; child; child = child.previousSibling) this.waiting.push(child);
  }

  /** Within data only what is marked is translated. */
  private visitData(data: Element): void {
    for (const element of [data, ...interfaceWithin(data)]) {
      if (element.matches(INTERFACE)) this.waiting.push(element);
      else if (hasInterfaceAttributes(element)) this.renderAttributes(element);
    }
  }

  private translate(source: string, element: Element): string {
    const key = keyInSense(source, element);
    const inSense = key === source ? undefined : this.phrases.texts.get(key);
    return inSense ?? this.phrases.translate(source, isAllInterface(element));
  }

  private renderText(node: Node): void {
    const shown = node.nodeValue ?? '';
    let memory = this.texts.get(node);
    if (memory?.output !== shown) {
      memory = { source: shown, output: shown };
      this.texts.set(node, memory);
    }
    memory.output = this.translate(memory.source, node.parentElement!);
    if (memory.output === shown) return;
    // Where an option has no value of its own, its text is what the page's code reads.
    const option = node.parentElement;
    if (option instanceof HTMLOptionElement) option.setAttribute('value', option.value);
    node.nodeValue = memory.output;
  }

  private renderAttributes(element: Element): void {
    for (const name of ATTRIBUTES) {
      const shown = element.getAttribute(name);
      if (shown === null) continue;
      const memories = this.attributes.get(element) ?? new Map<string, Memory>();
      this.attributes.set(element, memories);
      const known = memories.get(name);
      const source = known?.output === shown ? known.source : shown;
      const translation = this.translate(source, element);
      const output = translation === source ? source : translation.trim();
      memories.set(name, { source, output });
      if (output !== shown) element.setAttribute(name, output);
    }
  }
}

function showsInterface(element: Element | null): boolean {
  return element !== null && !isInData(element) && hasOwnTexts(element);
}

let pageTranslator: PageTranslator | undefined;

/** An interface text as the page shows it at present, for searches in what the user reads. */
export const translated = (text: string) => pageTranslator?.text(text) ?? text;

/** What the page's code wrote into a node, for code that needs a label in English. */
export const originalText = (node: Node) => pageTranslator?.originalText(node) ?? node.textContent ?? '';

/** Starts translating the page; the last step of its start. */
export function startPageTranslator(): void {
  const translator = new PageTranslator();
  pageTranslator = translator;
  publish({
    QeltTranslateUi: {
      apply: () => translator.apply(),
      text: (text: string) => translator.text(text),
      originalText: (node: Node) => translator.originalText(node),
      get catalog() {
        return catalogue();
      },
      countFormats: COUNT_FORMATS,
      audit: (root?: Node) => translator.audit(root),
    },
  });
  window.addEventListener('qelt-language-change', async () => {
    // The browser first lays out the whole page for the new language; both at once would be felt.
    await nextFrame();
    await nextFrame();
    translator.apply();
  });
  translator.apply();
}
