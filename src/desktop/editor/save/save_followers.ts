import { classicSaveControls } from '../classic/form/save_controls';
import { randomItemButtons } from '../classic/generator/modal/modal';
import { guardUnwrittenEdits, reportUnwrittenEdits } from '../shell/unwritten_edits';
import { saveDocument } from './file/save_buffer';
import { type NamedFollower, setSaveFollowers } from './file/save_events';
import { writeButtons } from './file/save_write';
import { inventoryDecoding } from './inventory/decoding';
import { saveOverlays } from './inventory/start';
import { missionTree } from './missions/editor/start';
import { presetLock } from './presets/preset_panel';
import { shownChanges } from './presets/save_document';
import { editValues } from './presets/values/edit_values';

/** Who follows the open save, in order. Each feature brings its own line. */
const FOLLOWERS: readonly NamedFollower[] = [
  ['write buttons', writeButtons],
  // Comparing megabytes at every key press would slow the typing down.
  ['unwritten edits', { changed: () => reportUnwrittenEdits(true) }],
  ['shown changes', shownChanges],
  ['edit values', editValues],
  ['presets', presetLock],
  ['overlays', saveOverlays],
  ['inventory', inventoryDecoding],
  ['missions', missionTree],
  ['classic form', classicSaveControls],
  ['random items', randomItemButtons],
];

/** Lets the features of the save tab follow the save. */
export function wireSaveFollowers(): void {
  setSaveFollowers(FOLLOWERS);
  guardUnwrittenEdits(() => saveDocument.hasUnwrittenEdits());
}
