import { readdirSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { type Element, type Node, Window } from 'happy-dom';
import { ATTRIBUTES, keyInSense } from '../../src/i18n/marks';
import { COUNT_FORMATS, normalise } from '../../src/i18n/phrases';
import { catalogueKey, ROW_KEYS } from '../../src/i18n/rows';
import { hasWords, keysOf } from './keys';
import { literalsOf } from './literals';

const SRC = resolve(import.meta.dirname, '../../src');

/** Files without interface texts. */
const LEFT_OUT = [
  /\.test\.ts$|\.d\.ts$|fixture|^assets\//,
  // No screen has the classic form; only its dialog for random items is part of the page.
  /^desktop\/editor\/(classic\/(?!generator\/modal\/)|guidelines\/|host_catalogue\/)/,
  /^i18n\//,
  // Names from the game, which stay as the game writes them.
  /\/(card_icons|datatables|multipliers|new_parts|skill_trees|file_set|root_names|rich_text|references)\.ts$/,
  // Item cards are data as a whole.
  /\/(drawn_card|native_card_model)\.ts$/,
  // What is written for files and other programs.
  /\/(yaml_scalars|item_edits|map_formats|spawner_payload|records|redaction|report_text)\.ts$/,
];

const DATA = `
  script, style, pre, code, title, [data-language-selector], [data-i18n-skip=""], [data-i18n-skip="content"]`;

const PANEL_TITLE = 'data-qelt-title';

/** The interface texts of the markup and the code as keys of the catalogue, each with the files that have it. */
export function sourceTexts(): Map<string, string[]> {
  const rows = ROW_KEYS.map(catalogueKey);
  const texts = new Map([...rows, ...COUNT_FORMATS].map((key) => [key, ['i18n/rows.ts']]));
  const { document } = new Window();
  const files = readdirSync(SRC, { recursive: true, encoding: 'utf8' })
    .map((name) => name.replaceAll('\\', '/'))
    .filter((file) => /\.(ts|html)$/.test(file) && !LEFT_OUT.some((pattern) => pattern.test(file)));
  for (const file of files.sort()) {
    const content = readFileSync(resolve(SRC, file), 'utf8');
    const markup = document.createElement('template');
    if (file.endsWith('.html')) markup.innerHTML = content.replace(/<head>.*<\/head>/s, '');
    const keys = file.endsWith('.html')
      ? markupTexts(markup).map(normalise).filter(hasWords)
      : literalsOf(file, content).flatMap(keysOf);
    for (const key of keys) texts.set(key, [...(texts.get(key) ?? []), file]);
  }
  return texts;
}

function markupTexts(element: Element & { content?: Node }, withinData = false): string[] {
  const isData = (withinData || element.matches(DATA)) && !element.hasAttribute('data-i18n-ui');
  const labelled = !isData || element.getAttribute('data-i18n-skip') === 'content';
  const textsOf = (child: Node) => {
    if (child.nodeType === child.ELEMENT_NODE) return markupTexts(child as Element, isData);
    const isText = child.nodeType === child.TEXT_NODE && !isData && element.tagName !== 'TEXTAREA';
    return isText ? keyInSense(child.textContent, element) : [];
  };
  const children = (element.tagName === 'TEMPLATE' ? element.content! : element).childNodes;
  return [
    ...(labelled ? [...ATTRIBUTES, PANEL_TITLE].map((name) => element.getAttribute(name) ?? '') : []),
    ...[...children].flatMap(textsOf),
  ];
}
