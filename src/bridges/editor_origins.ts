// The desktop tools and the editor in their frame post saves and account ids to each other.
// Each talks only to the origin that the other is known to have.

/** Stands for the origin of a page that was opened from a file; browsers give such a page none of its own. */
const FILES = 'file://';

/** The origin of the page at an address, also under a scheme of an app's own. */
export function originOf(address: string): string {
  const { protocol, host } = new URL(address);
  return protocol === 'file:' ? FILES : `${protocol}//${host}`;
}

/** Whether a message comes from the expected origin. */
export function hasOrigin(sender: string, expected: string): boolean {
  return sender === expected || (expected === FILES && sender === 'null');
}

/** How a message is addressed to an origin. A file cannot be named. */
export function targetOrigin(origin: string): string {
  return origin === FILES ? '*' : origin;
}

/**
 * The origin of the page around the editor, if that can be its host: the editor's own origin, or a page of an
 * installed app. Where the browser doesn't tell the parent's origin, only the own one is talked to.
 */
export function trustedParentOrigin(address: string, parent: string | undefined): string | undefined {
  const own = originOf(address);
  if (parent === undefined || hasOrigin(parent, own)) return own;
  return parent === 'null' || /^https?:/.test(parent) ? undefined : parent;
}
