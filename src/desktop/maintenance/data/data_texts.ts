/*
 * Turns the host's figures and replies about catalogs and saved files into text and status
 * colours. The functions work from their arguments alone and leave the page to their callers.
 */
import type { DataStatus, HostReply } from '../../../bridges/desktop_contract';
import type { LineKind } from '../../../shared/dom/status_text';

const KB = 1024;
const MB = KB * KB;

/** A file size for people. */
export function formatBytes(value: unknown): string {
  // Whatever isn't a positive finite number, such as undefined, gives '0 B'. 1536 gives '1.5 KB'
  // and 1048576 gives '1.0 MB'.
  const bytes = Number(value);
  if (!Number.isFinite(bytes) || bytes <= 0) return '0 B';
  if (bytes < KB) return `${Math.round(bytes)} B`;
  return bytes < MB ? `${(bytes / KB).toFixed(1)} KB` : `${(bytes / MB).toFixed(1)} MB`;
}

/** The data's version and what the last refresh did. */
export function formatDataCatalogDetail(status: DataStatus): string {
  // A status that was read may hold the last refresh inside it; the result of a refresh is itself
  // that record.
  const last = status.lastRefresh ?? status;
  const { cachedManifest, bundledManifest, cachedCount, knownFileCount } = status;
  const version =
    last.dataVersion || cachedManifest?.data_version_label || bundledManifest?.data_version_label;
  // A finite count wins, even 0; otherwise the list's length counts, and a missing list is 0.
  const count = (told?: number, list?: string[]) => (Number.isFinite(told) ? told : (list?.length ?? 0));
  return [
    `Version ${version || 'unknown'}`,
    last.checkedAt && `last check ${last.checkedAt}`,
    `updated ${count(last.updatedCount, last.updated)}`,
    `unchanged ${count(last.skippedCount, last.skipped)}`,
    `failed ${count(last.failedCount, last.failed)}`,
    Number.isFinite(cachedCount) &&
      Number.isFinite(knownFileCount) &&
      `cache ${cachedCount}/${knownFileCount}`,
  ]
    .filter(Boolean)
    .join(' · ');
}

/** A refresh that was partial or offline leaves usable data: a warning. */
export function refreshKind({ ok, soft, offline }: DataStatus & { ok?: boolean }): LineKind | undefined {
  // The order matters: an outright failure stays 'bad' even if `soft` or `offline` is set.
  if (ok === false) return 'bad';
  if (soft || offline) return 'warning';
  return ok ? 'ok' : undefined;
}

/** The user's saved files, one a line. */
export function savedDataListing({ message, path, files = [] }: HostReply<'getUserDataInfo'>): string {
  const lines = files.map(({ label, fileName, exists, size, modifiedAt }) =>
    exists
      ? `${label}: ${formatBytes(size)}${modifiedAt ? ` | modified ${modifiedAt}` : ''}`
      : `${label}: not created yet (${fileName})`,
  );
  // The empty strings are wanted here as blank lines, so nothing is filtered out.
  return [message || 'Saved data folder checked.', '', `Folder: ${path}`, '', ...lines].join('\n');
}
