import { getSkilltreeNodeInfo } from '../merge/skill_trees';
import { readArgSpecs } from '../merge/stat_texts';
import { isRecord, isText, listOf, member, translatedText } from '../merge/tables';
import type { ArgSpecs, DepEntry, GameDataRecord, Raw, TableItem } from '../record';
import { assetPathToUiresourcesUrl } from './icons';

/** What is known about the skill behind a passive part. */
interface SkillInfo {
  readonly name?: string;
  /** Lines are set apart by "[newline]". */
  readonly description?: string;
  readonly character?: string;
}

/** Fills the placeholders of a stat text from the game data. */
type PlaceholderResolver = (text: string, specs: ArgSpecs | undefined, data: GameDataRecord) => string;

const PASSIVES = 'passive_points';
const NEW_LINE = '[newline]';

/** The skill that a passive part of a class mod adds to; nothing when the data don't know it. */
export function getSkillInfoForPassive(
  part: TableItem,
  data: GameDataRecord,
  resolvePlaceholders: PlaceholderResolver,
): SkillInfo | undefined {
  const node = skillNodeOf(part, data, PASSIVES);
  if (!node) return undefined;
  const { character, tooltipRef } = node;
  const tooltip = tooltipRef && data.uitooltipByKey.get(normalizeTooltipRef(tooltipRef));
  if (!tooltip) return character ? { character } : undefined;
  const description = [
    parseTooltipDisplayText(tooltip.body),
    buildUitooltipStatsDescriptionRaw(tooltip, data, resolvePlaceholders),
  ];
  return {
    name: parseTooltipDisplayText(tooltip.header) || undefined,
    description: description.filter(Boolean).join(NEW_LINE) || undefined,
    character,
  };
}

/** The address of the skill-tree icon that belongs to a part. */
export function getPassiveUiresourcesIconUrl(part: TableItem, data: GameDataRecord): string | undefined {
  return assetPathToUiresourcesUrl(skillNodeOf(part, data, part.depTableName || PASSIVES)?.iconAsset);
}

function skillNodeOf(part: TableItem, data: GameDataRecord, table: string) {
  const { progressgraph, nodename } = getPassiveAspectGraphAndNodeName(part, data, table);
  return progressgraph && nodename ? getSkilltreeNodeInfo(data, progressgraph, nodename) : undefined;
}

/** The skill graph and node that a part names; empty texts when it names none. */
function getPassiveAspectGraphAndNodeName(
  part: TableItem,
  data: GameDataRecord,
  table: string,
): { progressgraph: string; nodename: string } {
  const own = aspectsOf(part);
  const aspects = own.length ? own : aspectsOf(findDepEntryForTableItem(part, data, table));
  const passive = aspects.map((aspect) => listOf(member(aspect, 'passives'))[0]).find(Boolean);
  return {
    progressgraph: String(member(passive, 'progressgraph') ?? ''),
    nodename: String(member(passive, 'nodename') ?? ''),
  };
}

function aspectsOf(part: TableItem | undefined): readonly unknown[] {
  return part?.aspects.length ? part.aspects : listOf(part?.item?.aspects);
}

/** The entry of a root's own list that a table item stands for. */
function findDepEntryForTableItem(
  part: TableItem,
  data: GameDataRecord,
  table: string,
): DepEntry | undefined {
  const key = part.key.toLowerCase();
  for (const root of data.rootDefinitions) {
    if (part.rootKey && part.rootKey !== root.key) continue;
    const found = root.depEntries.find(
      (entry) =>
        entry.depTableName === table &&
        entry.key.toLowerCase() === key &&
        (part.depIndex === null ||
          entry.depIndex === null ||
          Number(part.depIndex) === Number(entry.depIndex)),
    );
    if (found) return found;
  }
  return undefined;
}

/** The key of a tooltip, however the reference is written. */
function normalizeTooltipRef(reference: unknown): string {
  if (!isText(reference)) return '';
  const inner = /uitooltipdata'([^']+)'/i.exec(reference)?.[1];
  return (inner ?? reference.replace(/^uitooltipdata'/i, '').replace(/'$/, '')).trim().toLowerCase();
}

/** What a tooltip's text says; all of it when its last part is empty. */
function parseTooltipDisplayText(text: unknown): string {
  return translatedText(text, ',') || (isText(text) ? text.trim() : '');
}

/** The stat lines of a tooltip as one text. */
function buildUitooltipStatsDescriptionRaw(
  tooltip: Raw,
  data: GameDataRecord,
  resolvePlaceholders: PlaceholderResolver,
): string {
  return listOf(tooltip.stats)
    .flatMap((line) => {
      if (!isRecord(line) || !isText(line.formattext)) return [];
      const isPlainText = String(line.structtype ?? '').includes('StringDisplayValue');
      if (!isPlainText && !/\{\d+\}/.test(line.formattext)) return [];
      const template = parseTooltipDisplayText(line.formattext);
      return template ? [resolvePlaceholders(template, readArgSpecs(line.argsmap), data)] : [];
    })
    .filter((text) => text.trim())
    .join(NEW_LINE);
}
