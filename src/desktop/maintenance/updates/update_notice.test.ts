/*
 * Checks how version facts turn into notices and status lines, with plain objects in place of a
 * host. The first table pins the precedence and wording of updateNoticeInfo, the second the
 * colours that laneLines and checkLine give to the same mod.
 */
import { expect, it } from 'vitest';
import type { VersionInfo } from '../../../bridges/desktop_contract';
import { updateNoticeInfo } from './update_notice';
import { checkLine, laneLines } from './version_lines';

/**
 * It names no versions, so on its own the message reads "current → latest"; only a row that adds
 * equal versions gets the rebuild wording.
 */
const rebuilt = { packageUpdateAvailable: true, packageBuildChanged: true };

// The first row carries app and package flags as well, so it fails if a finished download loses
// its precedence.
it.each<[VersionInfo, string, string]>([
  [
    { updateState: { status: 'downloaded' }, desktopUpdateAvailable: true, ...rebuilt },
    'downloaded',
    'Restart',
  ],
  [{ updater: { status: 'progress', progress: { percent: 42.26 } } }, 'progress', 'downloading. 42.3%'],
  [
    { updater: { status: 'error' }, desktopUpdateAvailable: true, remote: { app_version: '2' } },
    'app',
    '→ 2. Open',
  ],
  [rebuilt, 'package', 'current → latest'],
  [{ ...rebuilt, packageVersion: '3', remote: { package_version: '3' } }, 'package', 'rebuild of Varnokit 3'],
  [{ electronUpdateAvailable: true, remote: { desktop_version: '2' } }, 'app', '→ 2. Open'],
  [
    { installedSdkmod: { status: 'missing' }, shiftIntegration: { ok: false, message: 'Old.' } },
    'sdk',
    'Old. Open',
  ],
])('picks the most pressing notice: %j', (info, kind, words) => {
  expect(updateNoticeInfo(info)).toMatchObject({ kind, message: expect.stringContaining(words) });
});

// The file matches in both rows, so only the running game's status can change the colour.
it.each([
  ['not_running', 'ok'],
  ['different', 'warning'],
])('judges a current mod file by the running game too: %s', (status, kind) => {
  const info = { installedSdkmod: { status: 'current', matchesBundled: true }, loadedSdk: { status } };
  expect([laneLines(info).installedSdkStatus?.[1], checkLine(info)[1]]).toEqual([kind, kind]);
  expect(updateNoticeInfo(info)).toBeUndefined();
});
