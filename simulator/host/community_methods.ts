import { createHash, randomUUID } from 'node:crypto';
import { type CommunityFolder, communityFolderContract } from '../../src/shared/game/community_folder';
import { sampleItem } from '../sample_data/item_codes';
import { Random } from '../sample_data/random';
import { screenshotAddress } from '../services/card_art';
import type { Host } from './desktop_app';
import { savedItems } from './document_methods';
import { type HostTable, refused } from './table';

interface Published {
  id: string;
  status: string;
  folder: CommunityFolder;
  presentations?: object[];
  review_note?: string;
}

const PAGE = 10;
const TITLES =
  'Boss drops,For guests,Loud and proud,Odds and ends,Movement builds,Gifts,Friday raid,Keepers,' +
  'Vault leftovers,Mayhem set,Lucky finds,Odd ones,Second playthrough';
const CREATORS = ['Ana', 'Zoë K', 'Old Fen', 'Rook'];

const hash = (text: string) => createHash('sha256').update(text).digest('hex');

/** A published folder; the same number always gives the same one. */
function sampleFolder(site: string, title: string, number: number, size = 4 + number * 3): Published {
  const random = new Random(900 + number);
  const items = Array.from({ length: size }, () => sampleItem(random));
  return {
    id: `${String(number).padStart(8, '0')}-0000-4000-8000-000000000000`,
    status: 'approved',
    folder: communityFolderContract.normalize({
      version: 1,
      title,
      creator: CREATORS[number % CREATORS.length],
      description:
        number % 2 ? '' : `${title}, collected over a few evenings.\nLevels can be changed on delivery.`,
      items: items.map(({ name, type, serial }, at) => ({
        name: at % 3 ? name : `Item ${at + 1}`,
        folder: at % 4 === 3 ? `${type}s` : '',
        serial,
      })),
    }),
    // The library names items that stand in the outside catalogue, and shows pictures that their owners sent.
    presentations: items.map((item, at) => ({
      title: item.name,
      title_source: at % 2 ? '' : 'RYX exact code match',
      ...(at === 1 && {
        image_url: screenshotAddress(site, item.serial),
        serial_hash: hash(item.serial),
      }),
    })),
  };
}

const row = ({ id, status, folder: { title, creator, items } }: Published) => ({
  id,
  status,
  title,
  creator,
  item_count: items.length,
});
const digestOf = ({ folder }: Published) => hash(JSON.stringify(folder));

/** The online library of folders that users share, as the desktop app reaches it. */
export function communityMethods({ pc, documents }: Host): Pick<HostTable, 'communityFolders'> {
  const library = [
    ...TITLES.split(',').map((title, number) => sampleFolder(pc.url, title, number)),
    sampleFolder(pc.url, 'The whole armoury', 50, 250),
  ];
  const mine = () =>
    documents.read<Published[]>('shared_folders', [
      { ...sampleFolder(pc.url, 'My first folder', 60), status: 'sending' },
    ]);
  const change = (id: unknown, status: string) => {
    documents.write(
      'shared_folders',
      mine().map((folder) => (folder.id === id ? { ...folder, status } : folder)),
    );
    return { ok: true };
  };
  /** By its id, or a link that ends with it. */
  const find = (value: unknown) => {
    const id = String(value ?? '')
      .trim()
      .split('/')
      .at(-1);
    return [...mine(), ...library].find((folder) => folder.id === id);
  };
  const show = (id: unknown) => {
    const found = find(id);
    return found ? { ok: true, ...found, digest: digestOf(found) } : refused('There is no such folder.');
  };

  const actions: Record<string, (payload: Record<string, unknown>) => Record<string, unknown>> = {
    info: () => ({ ok: true, endpoint: `${pc.url}library` }),
    list({ q, offset }) {
      const words = String(q ?? '').toLowerCase();
      const approved = mine().filter(({ status }) => status === 'approved');
      const found = [...approved, ...library].filter(({ folder }) =>
        `${folder.title} ${folder.creator}`.toLowerCase().includes(words),
      );
      const from = Number(offset) || 0;
      const folders = found.slice(from, from + PAGE).map(row);
      return { ok: true, folders, ...(from + PAGE < found.length && { next: from + PAGE }) };
    },
    get: ({ id }) => show(id),
    status({ id }) {
      // The reviewer is done by the time that the owner asks, unless `library.slow-review` holds.
      if (find(id)?.status === 'pending' && !pc.faults.active.has('library.slow-review'))
        change(id, 'approved');
      return show(id);
    },
    mine: () => ({ ok: true, submissions: mine().map(row) }),
    retry: ({ id }) => change(id, 'pending'),
    withdraw: ({ id }) => change(id, 'withdrawn'),
    submit({ folder }) {
      const sent = { id: randomUUID(), status: 'pending', folder: communityFolderContract.normalize(folder) };
      documents.write('shared_folders', [...mine(), sent]);
      return { ok: true };
    },
    import({ id, digest, destination }) {
      const found = find(id);
      if (found?.status !== 'approved') return refused('Only approved folders can be imported.');
      if (digest !== digestOf(found)) return refused('The folder was changed meanwhile. Open it again.');
      const { destination: folder, ...data } = communityFolderContract.importFolder(
        found.folder,
        savedItems(documents),
        randomUUID,
        String(destination ?? ''),
      );
      documents.write('bookmarks', data);
      return { ok: true, data, imported: found.folder.items.length, destination: folder };
    },
  };
  return {
    communityFolders(action, payload = {}) {
      if (pc.faults.active.has('internet.off')) return refused('The online library can’t be reached.');
      if (!Object.hasOwn(actions, action)) return refused(`Unknown library action: ${action}`);
      return actions[action]!(payload);
    },
  };
}
