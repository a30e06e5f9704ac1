import { addressOf } from '../../../../shared/addresses';
import { getPassiveUiresourcesBase } from '../addresses';
import { isText } from '../merge/tables';

/** Skill pictures of several characters share names; these carry the character's number. */
const CHARACTER_NUMBERS = new Map([
  ['siren', 1],
  ['vex', 1],
  ['rafa', 2],
  ['harlowe', 3],
  ['amon', 4],
  ['paladin', 4],
]);

/** The address of a skill's picture; nothing without a name. */
export function getSkillImageUrl(skillName: string | undefined, character = ''): string | undefined {
  if (!skillName) return undefined;
  const stem = skillName
    .replace(/\s*\([^)]*\)\s*/g, '')
    .trim()
    .replace(/\s+/g, '_')
    .replace(/[^A-Za-z0-9_!]/g, '')
    .toLowerCase();
  const number = CHARACTER_NUMBERS.get(character.toLowerCase());
  return `${addressOf('skillImages')}${stem}${number ? `_${number}` : ''}.png`;
}

/** Folders that are written otherwise on disk than in asset paths. */
const FOLDERS_ON_DISK = [
  [/^_shared\//i, '_Shared/'],
  [/^skill_icons\/augments\//i, 'skill_icons/Augments/'],
  [/^skill_icons\/trait\//i, 'skill_icons/Trait/'],
] as const;

/** The address of the picture that belongs to an asset path of the game; nothing when it is no icon. */
export function assetPathToUiresourcesUrl(asset: unknown): string | undefined {
  if (!isText(asset)) return undefined;
  const path = asset.trim().replace(/^Asset'\s*(.*?)\s*'$/i, '$1');
  const [, inner] = /^.*uiresources\/(.+)$/i.exec(path) ?? [];
  if (!inner?.trim()) return undefined;
  // The game names an asset twice: "folder/name.name".
  const relative = inner.trim().replace(/(^|\/)([^/]+)\.\2$/, '$1$2');
  const base = getPassiveUiresourcesBase();
  const onDisk = (base.startsWith('file:') ? FOLDERS_ON_DISK : []).reduce(
    (text, [folder, written]) => text.replace(folder, written),
    relative,
  );
  return `${base}${onDisk}.png`;
}
