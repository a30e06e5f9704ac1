import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { QeltDesktopContract } from '../../src/bridges/desktop_contract';
import { Pc } from '../pc';
import { SAMPLE_STEAM_ID } from '../sample_data/saves';
import { decryptSave, encryptSave } from '../services/save_format';
import { Host } from './desktop_app';
import type { Question } from './table';

let folder: string;
let pc: Pc;
let host: Host;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'varnokit-host-'));
  restart();
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

function restart() {
  pc = new Pc(folder, 'http://127.0.0.1:5173/');
  host = new Host(pc);
}

type Values = Record<string, unknown>;

async function call(method: string, ...args: unknown[]): Promise<Values> {
  const outcome = await host.call(method, args);
  if ('error' in outcome) throw new Error(outcome.error);
  return ('answer' in outcome ? outcome.answer : outcome) as Values;
}

/** Calls a method and takes the choice of its dialog that ends like this. */
async function choose(ending: string, method: string, ...args: unknown[]): Promise<Values> {
  const { question } = (await call(method, ...args)) as { question: Question };
  const choice = question.choices.find((path) => path.endsWith(ending));
  const outcome = await host.call(method, args, choice);
  return (outcome as { answer: Values }).answer;
}

it('offers every method of the contract', () => {
  expect(host.offered().sort()).toEqual(Object.keys(QeltDesktopContract.methods).sort());
});

it('keeps documents over a restart, and never mistakes a damaged one for an empty one', async () => {
  const saved = { version: 1, bookmarks: [{ id: 'a', serial: '@Ugabc' }], folders: ['Guns'] };
  await call('saveSerialBookmarks', saved);
  restart();
  expect(await call('loadSerialBookmarks')).toMatchObject({ ok: true, data: saved });
  await expect(call('saveSerialBookmarks', { version: 1 })).rejects.toThrow('the list is missing');
  expect(await call('loadSerialBookmarks')).toMatchObject({ data: saved });
  writeFileSync(join(host.documents.folder, 'bookmarks.json'), '{"version":');
  await expect(call('loadSerialBookmarks')).rejects.toThrow('is damaged');
});

describe('the editor’s files', () => {
  it('are opened, written over and opened again', async () => {
    const { path, base64, steamId } = await choose('1.sav', 'dorvEditorOpenFile');
    expect(steamId).toBe(SAMPLE_STEAM_ID);
    const yaml = decryptSave(Buffer.from(String(base64), 'base64'), SAMPLE_STEAM_ID);
    const changed = encryptSave(yaml.replace('level: 50', 'level: 51'), SAMPLE_STEAM_ID).toString('base64');
    await call('dorvEditorSaveFile', { base64: changed, overwritePath: path, overwrite: true });
    restart();
    expect(await call('dorvEditorReopenFile')).toMatchObject({ ok: true, path, base64: changed });
  });

  it.each([
    'C:\\Windows\\win.ini',
    'C:\\Users\\Player\\..\\Other\\1.sav',
    'C:\\Users\\Player\\a/../../b',
    'C:\\Users\\Player\\NUL.sav',
    'C:\\Users\\Player\\com1\\1.sav',
    'C:\\Users\\Player\\.. \\1.sav',
    '',
  ])('are never written to %j', async (overwritePath) => {
    const file = { base64: 'aGk=', overwritePath, overwrite: true };
    await expect(call('dorvEditorSaveFile', file)).rejects.toThrow('may not use');
  });
});

it('imports the items of a save once its owner’s id is known', async () => {
  const wanted = { retry: false, account: '' };
  expect(await choose('friend.sav', 'previewSaveItems', wanted)).toMatchObject({
    ok: false,
    needsAccount: true,
  });
  const retry = (account: string) => call('previewSaveItems', { retry: true, account });
  expect(await retry(SAMPLE_STEAM_ID)).toMatchObject({ ok: false, needsAccount: true });
  const found = await retry('a1b2c3d4e5f6789012345678901234ab');
  expect(found).toMatchObject({ ok: true, name: 'Mo', backpack: 60, equipped: 10 });
  const order = { mode: 'existing', folder: 'Mo', skipDuplicates: true };
  expect(await call('commitSaveItems', order)).toMatchObject({ imported: 59, skipped: 11 });
  expect(await call('commitSaveItems', order)).toMatchObject({ imported: 0, skipped: 70 });
});

it('saves a community folder beside the user’s own items, unless it changed meanwhile', async () => {
  const { folders } = (await call('communityFolders', 'list', { q: 'loud', offset: 0 })) as {
    folders: Values[];
  };
  const { id, digest } = await call('communityFolders', 'get', { id: folders[0]!.id });
  const order = { id, digest, destination: '' };
  expect(await call('communityFolders', 'import', { ...order, digest: 'old' })).toMatchObject({ ok: false });
  const { imported, destination } = await call('communityFolders', 'import', order);
  const { data } = (await call('loadSerialBookmarks')) as {
    data: { bookmarks: Values[]; folders: string[] };
  };
  expect(data.bookmarks).toHaveLength(Number(imported));
  expect(data.folders).toContain(destination);
});

it('tells the page how a download goes', async () => {
  pc.faults.set('update.available', {});
  expect(await call('checkUpdates', '')).toMatchObject({ desktopUpdateAvailable: true });
  await call('downloadUpdate');
  const states = () => host.sentAfter(0).map(({ payload }) => (payload as { status: string }).status);
  await expect.poll(states, { timeout: 5000 }).toContain('downloaded');
  expect(states().filter((status) => status === 'progress').length).toBeGreaterThan(3);
  expect(await call('installDownloadedUpdate', '')).toMatchObject({ ok: true });
  restart();
  expect(await call('getVersionInfo', '')).toMatchObject({ appVersion: '3.5.0' });
});
