import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The browser without a window. It does the same for tests and tools, with less work. */
export const HEADLESS_SHELL = 'chromium-headless-shell';
const NAMES = [
  HEADLESS_SHELL,
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome.exe',
];

/** Where Windows and macOS keep Chrome and Edge, which they don't put on the PATH. */
function installedBrowsers() {
  const { PROGRAMFILES, 'PROGRAMFILES(X86)': PROGRAMFILES_X86, LOCALAPPDATA } = process.env;
  const folders = [PROGRAMFILES, PROGRAMFILES_X86, LOCALAPPDATA].filter(Boolean);
  return [
    ...folders.map((folder) => join(folder, 'Google/Chrome/Application/chrome.exe')),
    ...folders.map((folder) => join(folder, 'Microsoft/Edge/Application/msedge.exe')),
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
    '/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
  ];
}

/** The path of a Chromium: the setting CHROMIUM, else the first one on the PATH, else an installed one. */
export function findChromium() {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const onPath = NAMES.flatMap((name) => folders.map((folder) => join(folder, name)));
  return [process.env.CHROMIUM, ...onPath, ...installedBrowsers()].find((file) => {
    try {
      if (!file) return false;
      accessSync(file, constants.X_OK);
      return true;
    } catch {
      return false;
    }
  });
}

/**
 * For each new context Chromium draws its address bar's popups in two processes of their own, which costs more than
 * many a test. The switch replaces Playwright's own, so its features that pages can feel are named again.
 */
const DISABLED_FEATURES = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'AimEnabled',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
  'ThirdPartyStoragePartitioning',
];

/** How tests and tools start the browser. Without a window, plain drawing is cheaper than an imitated graphics card. */
export function launchOptions() {
  return {
    executablePath: findChromium() ?? '',
    args: ['--disable-gpu', `--disable-features=${DISABLED_FEATURES.join(',')}`],
  };
}
