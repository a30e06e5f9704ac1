import type { YamlRecord } from '../yaml/yaml_document';
import { recordAt, valueAt } from '../yaml/yaml_paths';

/** A parsed profile: what all characters of an account share. */
export type ProfileData = YamlRecord;

/** What came of an operation on a profile. After an error the document is thrown away. */
export type Result<More = unknown> = ({ ok: true } & More) | { ok: false; error: string };

export const LOCAL = ['domains', 'local'];
export const SHARED = [...LOCAL, 'shared'];

export const failed = (error: string) => ({ ok: false, error }) as const;

/** Why a document is no profile; empty for one that is. */
export function refusalOfProfile(document: unknown): string {
  if (recordAt(document, SHARED)) return '';
  return valueAt(document, [...LOCAL, 'characters'])
    ? '❌ This is a player save file (character save), not a profile save file. Please load a profile.sav file instead.'
    : '❌ Please load a profile.sav file.';
}

/** Whether a key or type holds a word, however it is capitalised or cut by underscores. */
export const mentions = (name: string, word: string) => name.toLowerCase().replaceAll('_', '').includes(word);
