import { callHost, type HostReply } from '../../../bridges/desktop_contract';
import type { CommunityFolder } from '../../../shared/game/community_folder';
import { isUnknown, MaybeDone, unknownText } from '../../../shared/outcome';

/** A folder as lists name it. */
export interface LibraryRow {
  id: string;
  title: string;
  creator?: string;
  item_count?: number;
  status?: string;
}

/** What the library adds to an item: a better title, and a screenshot. */
type Presentation = Partial<
  Record<'title' | 'title_source' | 'image_url' | 'serial_hash' | 'image_source', string>
>;

export interface PublishedFolder {
  id: string;
  /** Only "approved" folders can be used. "sending" is an own one whose upload did not finish. */
  status: string;
  digest: string;
  folder: CommunityFolder;
  /** One for each item. */
  presentations?: Presentation[];
  oversized_count?: number;
  review_note?: string;
}

interface Replies {
  info: { endpoint: string };
  list: { folders?: LibraryRow[]; next?: number | null };
  get: PublishedFolder;
  status: PublishedFolder;
  mine: { submissions?: LibraryRow[] };
  retry: unknown;
  submit: unknown;
  withdraw: unknown;
}

/** What may have been done when the answer was lost. The other actions only read. */
const MAYBE: Record<string, string> = {
  import: 'The folder may have been imported into your Saved Items.',
  submit: 'The folder may have been submitted: My submissions lists it then.',
  retry: 'The folder may have been submitted: My submissions lists it then.',
  withdraw: 'The submission may have been withdrawn: My submissions tells.',
};

const UNAVAILABLE = 'The online library is unavailable.';

/** What the user reads of a call that failed. */
export function libraryFailure(
  action: string,
  reply: Extract<HostReply<'communityFolders'>, { ok: false }>,
): Error {
  if (isUnknown(reply)) {
    const maybe = MAYBE[action];
    return maybe ? new MaybeDone(unknownText(maybe, reply)) : new Error(reply.reason);
  }
  if (reply.failure === 'missing')
    return new Error('Restart the updated desktop app to use community folders.');
  return new Error(reply.message || UNAVAILABLE);
}

/** Asks the online library, by way of the host. Throws what the user reads when that fails. */
export async function askLibrary<Action extends keyof Replies>(
  action: Action,
  payload?: Record<string, unknown>,
): Promise<Replies[Action]> {
  const reply = await (payload
    ? callHost('communityFolders', action, payload)
    : callHost('communityFolders', action));
  if (!reply.ok) throw libraryFailure(action, reply);
  return reply as unknown as Replies[Action];
}

/** One folder with its items: a published one by its id or link, or one that the user submitted. */
export async function fetchFolder(id: string, own = false): Promise<PublishedFolder> {
  const reply = await askLibrary(own ? 'status' : 'get', { id });
  if (!Array.isArray(reply.folder?.items)) throw new Error(UNAVAILABLE);
  return reply;
}

/** A folder by its title and creator. */
export const rowName = ({ title, creator }: LibraryRow) => (creator ? `${title} — ${creator}` : title);

/** How large a folder is; empty when the library did not tell. */
export const rowSize = ({ item_count: count }: LibraryRow) =>
  typeof count === 'number' ? `${count} items` : '';

/** Pages through the library, which only tells where the next page begins. A failed request changes nothing. */
export class LibraryPages {
  /** Whether a page of the library is what was shown last. */
  areShown = false;
  private query = '';
  /** Where the pages that were seen begin; the last one is shown. */
  private offsets = [0];
  private next: number | undefined;

  get hasPrevious(): boolean {
    return this.offsets.length > 1;
  }

  get hasNext(): boolean {
    return this.next !== undefined;
  }

  search(query: string): Promise<LibraryRow[]> {
    return this.show(query, [0]);
  }

  forward(): Promise<LibraryRow[]> {
    return this.show(this.query, this.next === undefined ? this.offsets : [...this.offsets, this.next]);
  }

  back(): Promise<LibraryRow[]> {
    return this.show(this.query, this.hasPrevious ? this.offsets.slice(0, -1) : this.offsets);
  }

  /** For when something else than a page of the library is shown. */
  forget(): void {
    this.areShown = false;
    this.offsets = [0];
    this.next = undefined;
  }

  private async show(query: string, offsets: number[]): Promise<LibraryRow[]> {
    const { folders, next } = await askLibrary('list', { q: query, offset: offsets.at(-1) });
    this.areShown = true;
    this.query = query;
    this.offsets = offsets;
    this.next = next ?? undefined;
    return folders ?? [];
  }
}
