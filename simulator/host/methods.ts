import { cardMethods } from './card_methods';
import { catalogueMethods } from './catalogue_methods';
import { communityMethods } from './community_methods';
import type { Host } from './desktop_app';
import { documentMethods } from './document_methods';
import { editorMethods } from './editor_methods';
import { gameMethods } from './game_methods';
import { linkMethods } from './link_methods';
import { replayMethods } from './replay_methods';
import { saveMethods } from './save_methods';
import { serialMethods } from './serial_methods';
import type { HostTable } from './table';
import { updateMethods } from './update_methods';
import { windowMethods } from './window_methods';

/** What the PC's desktop app can do for its pages. */
export function hostMethods(host: Host): HostTable {
  return {
    ...gameMethods(host),
    ...documentMethods(host),
    ...editorMethods(host),
    ...serialMethods,
    ...saveMethods(host),
    ...replayMethods(host),
    ...cardMethods(host),
    ...catalogueMethods(host),
    ...communityMethods(host),
    ...updateMethods(host),
    ...linkMethods(host),
    ...windowMethods(host),
  };
}
