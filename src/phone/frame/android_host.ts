import { textOf } from '../../shared/text';

/** What the Android app offers to the page. Every method may be missing: in a plain browser all are. */
interface AndroidAssets {
  readText(file: string): unknown;
  hasCachedCatalog(file: string): unknown;
  getDataCatalogStatus(): unknown;
  refreshDataCatalogs(): void;
  getAppVersion(): unknown;
  checkForUpdate(): void;
  downloadAndInstallUpdate(address: string): void;
  openExternalUrl(address: string): void;
  scanQrCode(): void;
  hasCameraPermission(): unknown;
  requestCameraPermission(): void;
}

/**
 * The Android app's own object. Call its methods on it (`hostAssets().readText?.(file)`):
 * the app refuses methods that were taken off their object.
 */
export function hostAssets(): Partial<AndroidAssets> {
  return (globalThis as { QELTAssets?: Partial<AndroidAssets> }).QELTAssets ?? {};
}

interface AndroidFiles {
  /** Shows the system's save dialog, and answers through `__qeltDocumentSaved`. */
  saveDocument(id: string, name: string, type: string, base64: string): void;
  openExternal(address: string): void;
}

/** The Android app's object for files; as with `hostAssets`, call its methods on it. */
export function hostFiles(): Partial<AndroidFiles> {
  return (globalThis as { QELTFiles?: Partial<AndroidFiles> }).QELTFiles ?? {};
}

const FALLBACK_APP_VERSION = '1.0.0';

/** The installed version of the app, as far as the app can tell. */
export function appVersionFromNative(): string {
  try {
    return textOf(hostAssets().getAppVersion?.()) || FALLBACK_APP_VERSION;
  } catch {
    return FALLBACK_APP_VERSION;
  }
}

/** Opens a page outside the app; the page learns nothing about this one. */
export function openOutside(address: string): void {
  const { href, protocol } = new URL(address, location.href);
  if (protocol !== 'https:' && protocol !== 'http:') return;
  const host = hostAssets();
  if (host.openExternalUrl) host.openExternalUrl(href);
  else window.open(href, '_blank', 'noopener,noreferrer');
}
