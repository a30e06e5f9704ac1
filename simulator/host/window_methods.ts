import type { FailureReporting } from '../../src/bridges/host_records';
import type { Host } from './desktop_app';
import { DOCUMENTS } from './document_methods';
import { HOME } from './files';
import { type HostTable, Question } from './table';

type WindowMethod =
  | 'getWindowSettings'
  | 'setWindowOpacity'
  | 'focusMainWindow'
  | 'openExternal'
  | 'openDeveloperPortal'
  | 'saveReportFile'
  | 'failureReportingGet'
  | 'failureReportingSet'
  | 'getUserDataInfo'
  | 'openUserDataFolder'
  | 'exportUserDataBackup';

const NO_REPORTS: FailureReporting = { enabled: false, includeDumps: false };

/** The app's window, links that leave it, reports, and what it keeps for its user. */
export function windowMethods({ documents, files }: Host): Pick<HostTable, WindowMethod> {
  return {
    getWindowSettings: () => ({ ok: true, ...documents.read('window', { opacity: 1 }) }),
    setWindowOpacity(opacity) {
      documents.write('window', { opacity });
      return undefined;
    },
    focusMainWindow: () => undefined,
    // The page's script opens the address; here it only gets into the log.
    openExternal: () => undefined,
    openDeveloperPortal: () => ({ ok: true }),
    saveReportFile: (text) =>
      new Question(
        'Save the report',
        [],
        (path) => {
          files.write(path, Buffer.from(text));
          return { ok: true };
        },
        `${HOME}Documents\\Varnokit report.txt`,
      ),
    failureReportingGet: () => documents.read('failure_reports', NO_REPORTS),
    failureReportingSet({ enabled, includeDumps }) {
      const choice = { enabled, includeDumps: enabled && includeDumps };
      documents.write('failure_reports', choice);
      return choice;
    },
    getUserDataInfo: () => ({
      ok: true,
      path: 'C:\\Users\\Player\\AppData\\Roaming\\Varnokit',
      files: Object.entries(DOCUMENTS).map(([name, label]) => {
        const info = documents.info(name);
        return { label, fileName: `${name}.json`, exists: !!info, size: 0, ...info };
      }),
    }),
    openUserDataFolder: () => ({ ok: true }),
    exportUserDataBackup() {
      const kept = Object.keys(DOCUMENTS).map((name) => [name, documents.read(name, null)]);
      const backup = Buffer.from(JSON.stringify(Object.fromEntries(kept), null, 2));
      const name = 'Varnokit backup.json';
      return new Question(
        'Save the backup',
        [],
        (path) => {
          files.write(path, backup);
          return { ok: true };
        },
        `${HOME}Documents\\${name}`,
        () => ({ download: { name, base64: backup.toString('base64'), mime: 'application/json' } }),
      );
    },
  };
}
