import { runsOf } from '../rules/part_order';
import { splitSkinTail } from './skin_tail';

const PAIR = /^\{(\d+):(\d+)\}$/;

/** Joins neighbours of one other root to a list: {3:4} {3:5} {7} becomes {3:[4 5]} {7}. */
export function mergeConsecutiveRootPairTokensToArrayTokens(tokens: readonly string[]): string[] {
  const rootOf = (token: string) => PAIR.exec(token)?.[1] ?? null;
  return runsOf(tokens, rootOf).map((run) =>
    run.length > 1 ? `{${rootOf(run[0]!)}:[${run.map((token) => PAIR.exec(token)![2]).join(' ')}]}` : run[0]!,
  );
}

/** The same within a whole line; everything before and after its parts stays as it was written. */
export function normalizeConsecutiveRootPairTokensInModdedHumanLine(line: string): string {
  const { item, tail } = splitSkinTail(line);
  const start = item.indexOf('{');
  if (start < 0 || !item.includes('||')) return line;
  const end = item.lastIndexOf('}') + 1;
  const tokens = item.slice(start, end).match(/\{[^}]*\}|"[^"]*"|\{?[^\s{]+|\{/g) ?? [];
  const merged = mergeConsecutiveRootPairTokensToArrayTokens(tokens);
  if (merged.length === tokens.length) return line;
  return item.slice(0, start) + merged.join(' ') + item.slice(end) + tail;
}
