// The end of a line may pick the item's skin:  … {61}| "c", "Cosmetics_Weapon_Mat01"|  or  … {61}| "c", 70|

/** A skin by its key or by its number; null for none. */
export type Skin = string | number | null;

const VALUE = String.raw`"(?:\\.|[^"\\])*"|\d+`;
const TAIL = String.raw`\s*"c"\s*,?\s*(${VALUE})\s*`;
const INLINE_TAIL = new RegExp(String.raw`(?<=\})\s${TAIL}\|\s*$`, 'i');
const LAST_TAILS = new RegExp(String.raw`(?<=\|)(?:${TAIL}\|[\s|]*)+$`, 'i');
const ANY_TAIL = new RegExp(String.raw`\|${TAIL}(?=\|)`, 'gi');

function skinOf(value: string): Skin {
  if (!value.startsWith('"')) return Number(value);
  return value.slice(1, -1).replace(/\\(.)/g, '$1') || null;
}

const tailOf = (skin: Skin) => (skin === null ? '' : ` "c", ${JSON.stringify(skin)}|`);

/** Gives its own bar to a skin that stands right behind the last part. */
const normalizeModdedHumanInlineCosmeticToPipeTail = (line: string) =>
  line.replace(INLINE_TAIL, (_, value: string) => `|${tailOf(skinOf(value))}`);

/** A line up to the bar that closes its parts, and the skins after it as they were written. */
export function splitSkinTail(line: string): { item: string; tail: string } {
  const text = normalizeModdedHumanInlineCosmeticToPipeTail(line).trimEnd();
  const at = LAST_TAILS.exec(text)?.index ?? text.length;
  return { item: text.slice(0, at), tail: text.slice(at) };
}

/** The skin of a line: of several, the last counts. */
export function skinOfLine(line: string): Skin {
  const last = [...normalizeModdedHumanInlineCosmeticToPipeTail(line).matchAll(ANY_TAIL)].at(-1);
  return last ? skinOf(last[1]!) : null;
}

/** The line with this skin in the place of whatever skins it had. */
export function withSkin(line: string, skin: Skin): string {
  const { item } = splitSkinTail(line);
  const needsBar = skin !== null || (item.includes('||') && item.includes('{'));
  return (needsBar && !item.endsWith('|') ? `${item}|` : item) + tailOf(skin);
}
