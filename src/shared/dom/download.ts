import { make } from './elements';

/** Hands the user a file through the browser's own download. */
export function download(name: string, content: BlobPart, type = 'application/octet-stream'): void {
  const address = URL.createObjectURL(new Blob([content], { type }));
  const link = make('a', { href: address, download: name, hidden: true });
  document.body.append(link);
  link.click();
  link.remove();
  // Some browsers read the address only after the click returned.
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
}
