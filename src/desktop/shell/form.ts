import { copyToClipboard } from '../../shared/dom/clipboard';
import { readField } from '../../shared/dom/number_fields';
import { setLine } from '../../shared/dom/status_text';
import { clamp, leadingInt, leadingNumber, pretty, prettyStart } from '../../shared/text';

type Field = HTMLElement | string | null;

/** A field's text; empty when the page has no such field. Throws when a number field holds no number. */
export function getValue(field: Field): string {
  const node = typeof field === 'string' ? document.getElementById(field) : field;
  return node ? readField(node as HTMLInputElement) : '';
}

/** The whole number in a field, within these bounds; the fallback where the page lacks the field. */
export function getInt(field: Field, min: number, max: number, fallback: number): number {
  return bounded(leadingInt(getValue(field), Number.NaN), min, max, fallback);
}

/** The number in a field, within these bounds; the fallback for an empty field. */
export function getFloat(field: Field, min: number, max: number, fallback: number): number {
  return bounded(leadingNumber(getValue(field), Number.NaN), min, max, fallback);
}

const bounded = (value: number, min: number, max: number, fallback: number) =>
  Number.isNaN(value) ? fallback : clamp(value, min, max);

/** Whether a list of "true" and "false" stands at "true". */
export function boolFromSelect(field: Field): boolean {
  return getValue(field).toLowerCase() === 'true';
}

/** More than anybody reads. The browser takes seconds to lay out the megabytes that a game may report. */
const LONGEST_OUTPUT = 100_000;

/** Shows a text or a record in an output box. One line is a message and is translated; more is a log or data. */
export function setOutput(node: Element | null, value: unknown): void {
  if (!node) return;
  const text = prettyStart(value, LONGEST_OUTPUT + 1);
  node.toggleAttribute('data-i18n-ui', !text.includes('\n'));
  node.textContent = text.length > LONGEST_OUTPUT ? `${text.slice(0, LONGEST_OUTPUT)}\n… and more` : text;
}

/** Fills a field and tells the views bound to it. */
export function setTextValue(node: HTMLInputElement | HTMLTextAreaElement | null, value: unknown): void {
  if (!node) return;
  node.value = pretty(value);
  node.dispatchEvent(new Event('qelt-value-changed'));
}

/** Copies a text and says so in a status line. */
export async function copyText(value: unknown, line: Element | null, label: string): Promise<void> {
  const text = String(value || '');
  if (!text.trim()) setLine(line, `${label} is empty.`, 'warning');
  else if (await copyToClipboard(text)) setLine(line, `${label} copied.`, 'ok');
  else setLine(line, `${label} could not be copied.`, 'bad');
}
