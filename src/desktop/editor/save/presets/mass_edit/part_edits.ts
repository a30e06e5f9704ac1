/** Adding a part to an item-code line and removing one. Only the part's own token changes. */
import { parseSerialPatternSpans } from '../../../serial/item_line';
import { ensureTrailingPipe } from '../../../serial/service';

/** `{247:76}` names one part of a type; `{2}` has no part and stands for all of the type. */
interface PartCode {
  readonly type: number;
  readonly part?: number;
}

/** Changes the tokens of a line's part list. */
export type PartEdit = (list: string) => string;

/** The bar behind the tokens, when a skin follows it. */
const SKIN = /(?:^|\|)\s*(["']?c["']?\s*,.*)$/is;

/** The parts of the "Rainbow Vomit" shotgun. */
export const knownRainbowVomitParts: readonly PartCode[] = [1, 16, 71, 72, 73, 74, 75, 76, 77, 84, 86].map(
  (part) => ({
    type: 9,
    part,
  }),
);

/** Reads a code that a user typed; nothing for any other text. */
export function parsePartCode(text: string): PartCode | undefined {
  const [, type, part] = /^\{(\d+)(?::(\d+))?\}$/.exec(text) ?? [];
  return type === undefined ? undefined : { type: Number(type), ...(part && { part: Number(part) }) };
}

/** The line after an edit of its part list; nothing when it has no such list, or the edit changes nothing. */
export function editedLine(line: string, edit: PartEdit): string | undefined {
  const start = line.indexOf('||') + 2;
  const rest = line.slice(start).trim();
  if (start < 2 || !rest) return undefined;
  const skin = SKIN.exec(rest);
  const list = (skin ? rest.slice(0, skin.index) : rest.replace(/\|$/, '')).trim();
  const edited = edit(list);
  if (edited === list) return undefined;
  return ensureTrailingPipe(`${line.slice(0, start)} ${edited}${skin ? `| ${skin[1]}` : ''}`);
}

/** Puts another text in the place of each token; the empty text takes the blank before the token along. */
function replaceTokens(list: string, replace: (token: string) => string): string {
  return parseSerialPatternSpans(list)
    .reduceRight((text, { text: token, start, end }) => {
      const replaced = replace(token);
      const before = text.slice(0, start);
      return (replaced ? before + replaced : before.trimEnd()) + text.slice(end);
    }, list)
    .trim();
}

/** The members of a token like `{247:[1 80]}` of this type. */
function membersOf(token: string, type: number): string[] | undefined {
  return token.startsWith(`{${type}:[`)
    ? /\[(.*)\]/.exec(token)?.[1]?.split(/\s+/).filter(Boolean)
    : undefined;
}

function withoutPart(token: string, { type, part }: PartCode): string {
  if (part === undefined) return token === `{${type}}` || token.startsWith(`{${type}:`) ? '' : token;
  if (token === `{${type}:${part}}`) return '';
  const members = membersOf(token, type);
  if (!members?.includes(String(part))) return token;
  const left = members.filter((member) => member !== String(part));
  if (left.length > 1) return `{${type}:[${left.join(' ')}]}`;
  return left.length ? `{${type}:${left[0]}}` : '';
}

/** Removes these parts wherever they stand. */
export const removingParts =
  (codes: readonly PartCode[]): PartEdit =>
  (list) =>
    replaceTokens(list, (token) => codes.reduce(withoutPart, token));

/** Adds a part that the item lacks: to every list of its type, or else behind all tokens. */
export const addingPart =
  (type: number, part: number): PartEdit =>
  (list) => {
    if (removingParts([{ type, part }])(list) !== list) return list;
    const joined = replaceTokens(list, (token) => {
      const members = membersOf(token, type)?.concat(String(part));
      return members ? `{${type}:[${members.sort((a, b) => Number(a) - Number(b)).join(' ')}]}` : token;
    });
    return joined === list ? `${list} {${type}:${part}}`.trim() : joined;
  };
