import type { ChangeCause } from '../../yaml/yaml_editor';

/** What a feature does as the save comes, changes and goes. */
export interface SaveFollower {
  /** A save was opened and its text stands in the buffer. The opening waits for a promise. */
  opened?(text: string): unknown;
  /** The open save's text changed. Comes with every key the user presses, so heavy work must wait for a pause. */
  changed?(cause: ChangeCause): unknown;
  /** Somebody needs the text as the user means it: a change that is being held back must be written now. */
  flush?(): void;
  /** The save was closed. */
  cleared?(): unknown;
  /** A long operation on the save began, or the last one ended. */
  busy?(isBusy: boolean): unknown;
}

export type NamedFollower = readonly [name: string, follower: SaveFollower];

let followers: readonly NamedFollower[] = [];

/** Names everybody who follows the save, in the order in which they are told. */
export function setSaveFollowers(table: readonly NamedFollower[]): void {
  followers = table;
}

/**
 * Tells all followers before it returns, each in its own guard: after a `flush` the text is read at once. Ends when the
 * work of all has ended.
 */
export async function tellSaveFollowers(tell: (follower: SaveFollower) => unknown): Promise<void> {
  await Promise.all(
    followers.map(async ([name, follower]) => {
      try {
        await tell(follower);
      } catch (error) {
        console.warn('[QELT]', name, 'did not follow the save:', error);
      }
    }),
  );
}
