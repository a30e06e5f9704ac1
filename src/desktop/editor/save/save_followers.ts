import { type NamedFollower, setSaveFollowers } from './file/save_events';
import { writeButtons } from './file/save_write';

/** Who follows the open save, in order. Each feature brings its own line. */
const FOLLOWERS: readonly NamedFollower[] = [
  // Keeps one line for each follower.
  ['write buttons', writeButtons],
];

/** Lets the features of the save tab follow the save. */
export function wireSaveFollowers(): void {
  setSaveFollowers(FOLLOWERS);
}
