import { tellSaveFollowers } from './save_events';
import { saveEditorState } from './save_state';

/** The long operations under way. They may overlap, and the end of one must not free the save for all. */
const running = new Set<{ name: string }>();

/** Marks the save as busy while the work runs. Whoever must not overlap looks at `isProcessing` first. */
export async function whileSaveBusy<T>(name: string, work: () => Promise<T>): Promise<T> {
  const operation = { name };
  running.add(operation);
  setSaveProcessingState();
  try {
    return await work();
  } finally {
    if (running.delete(operation)) setSaveProcessingState();
  }
}

/** The changes of the text that wait for the service. */
const changes = new Set<Promise<unknown>>();

/** As `whileSaveBusy`, for work that ends in a change of the text. */
export function whileSaveChanges<T>(name: string, work: () => Promise<T>): Promise<T> {
  const change = whileSaveBusy(name, work).finally(() => changes.delete(change));
  changes.add(change);
  return change;
}

/** Ends when the changes that are under way stand in the text, or have failed. */
export const changesLanded = () => Promise.allSettled(changes);

/** What the save is busy with. */
export function processName(): string {
  return [...running].at(-1)?.name || 'Please wait...';
}

/** Frees the save at once; what is still under way belongs to a save that is gone. */
export function dropSaveOperations(): void {
  running.clear();
  changes.clear();
  setSaveProcessingState();
}

function setSaveProcessingState(): void {
  const isBusy = running.size > 0;
  saveEditorState.isProcessing = isBusy;
  void tellSaveFollowers((follower) => follower.busy?.(isBusy));
}
