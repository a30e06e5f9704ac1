import { maybeById } from '../../../../shared/dom/elements';
import { readStoredText, writeStoredText } from '../../../../shared/platform/storage';

const LOCAL_STEAM_KEY = 'lastSteamEpicId';
const FIELDS = ['save-steamid', 'profile-steamid'];

/** The Steam id (17 digits) or Epic id (32 hexadecimal digits) in a text, else the empty text. */
function looksLikeUserId(value: string): string {
  const id = value.replace(/\s+/g, '');
  return /^(\d{17}|[0-9a-f]{32})$/i.test(id) ? id : '';
}

/** The account id in the folders of a save's path, else the empty text. */
export function steamIdFromSavePath(path: string): string {
  const folders = path
    .trim()
    .split(/[\\/]+/)
    .filter(Boolean);
  const saveGames = folders.findIndex((folder) => folder.toLowerCase() === 'savegames');
  const owner = saveGames < 0 ? '' : looksLikeUserId(folders[saveGames + 1] ?? '');
  return owner || (folders.find((folder) => /^7656119\d{10}$/.test(folder)) ?? '');
}

/** What speaks against a file there that is encrypted for this account: the game reads each folder for its own. */
export function folderDoubts(path: string, id: string): string[] {
  const owner = steamIdFromSavePath(path);
  if (!owner || owner.toLowerCase() === id.replace(/\s+/g, '').toLowerCase()) return [];
  return [
    `⚠ The game cannot read the file where it lies: that folder is of the account ${owner}, but the file is ` +
      `encrypted for ${id}.`,
  ];
}

const fields = () => FIELDS.map((id) => maybeById<HTMLInputElement>(id)).filter((field) => field !== null);

export function storedSteamId(): string {
  return readStoredText(LOCAL_STEAM_KEY)?.trim() ?? '';
}

export function storeSteamId(id: string): void {
  if (id.trim()) writeStoredText(LOCAL_STEAM_KEY, id.trim());
}

/** Puts an id into the fields that are still empty. */
export function fillSteamIdFields(id: string): void {
  for (const field of fields()) if (!field.value.trim()) field.value = id.trim();
}

/** Takes over an id that came with a file. */
export function applyDetectedSteamId(id: string): string {
  const found = id.trim();
  if (found) {
    for (const field of fields()) field.value = found;
    storeSteamId(found);
  }
  return found;
}

/** Keeps the id fields of the save and the profile tab in step. */
export function wireSteamIdFields(): void {
  fillSteamIdFields(storedSteamId());
  for (const field of fields()) {
    field.addEventListener('input', () => {
      if (!field.value.trim()) return;
      for (const other of fields()) if (other !== field) other.value = field.value;
    });
  }
}
