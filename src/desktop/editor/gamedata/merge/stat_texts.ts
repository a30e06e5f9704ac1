import { textOf } from '../../../../shared/text';
import type { ArgSpec, ArgSpecs, UiStat } from '../record';
import { definitions, isRecord, isText, member } from './tables';

const EMPTY: UiStat = { descriptionText: '', redtext: '', primaryText: '' };

/** Adds a file's stat lines. A line has a text for each place where the game shows it; later files replace single texts. */
export function mergeUiStats(stats: Map<string, UiStat>, file: unknown): void {
  for (const [name, definition] of definitions(file, 'ui_stat')) {
    const key = name.toLowerCase();
    stats.set(key, { ...EMPTY, ...stats.get(key), ...textsOf(definition) });
  }
}

function textsOf(definition: Record<string, unknown>): Partial<UiStat> {
  const group = String(definition.displaygroup ?? '');
  const secondary = group.includes('Secondary');
  const red = group.includes('RedText');
  const primary = group.includes('Primary') || (group.includes("'Text'") && !red && !secondary);
  const text = displayText(definition);
  const primaryArgSpecs = primary && parseUiStatPrimaryArgSpecs(definition);
  return {
    ...(secondary && { descriptionText: text }),
    ...(red && { redtext: text }),
    ...(primary && { primaryText: text }),
    ...(primaryArgSpecs && { primaryArgSpecs }),
  };
}

/** Translated texts read "table, key, text"; the text may hold commas of its own. */
function displayText({ statvalue, statlabel }: Record<string, unknown>): string {
  const format = member(statvalue, 'formattext') || member(statlabel, 'formattext');
  if (!isText(format)) return '';
  const pieces = format.split(', ');
  return (pieces.length === 1 ? format : pieces.slice(2).join(', ')).trim();
}

/** What fills the placeholders of a stat definition's value; nothing when it has none. */
function parseUiStatPrimaryArgSpecs(definition: unknown): ArgSpecs | undefined {
  return readArgSpecs(member(member(definition, 'statvalue'), 'argsmap'));
}

/** What fills the placeholders of a text, from the `argsmap` beside it. */
export function readArgSpecs(argsmap: unknown): ArgSpecs | undefined {
  const specs = new Map<string, ArgSpec>();
  for (const pair of Object.values(member(argsmap, 'pairs') ?? {})) {
    const key = textOf(member(pair, 'key'));
    const value = member(pair, 'value');
    if (!key || !isRecord(value) || !isText(value.attributedef)) continue;
    specs.set(key, {
      attributedef: value.attributedef,
      bdisplayaspercentage: isSet(value.bdisplayaspercentage),
      bdisplayplussign: isSet(value.bdisplayplussign),
    });
  }
  return specs.size ? specs : undefined;
}

function isSet(flag: unknown): boolean {
  return flag === true || flag === 'true';
}
