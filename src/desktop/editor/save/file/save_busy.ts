import { PendingChanges } from './pending_changes';
import { tellSaveFollowers } from './save_events';
import { saveEditorState } from './save_state';

/** The changes of the open save's text that wait for a service. */
export const saveChanges = new PendingChanges();

/** The long operations under way. They may overlap, and the end of one must not free the save for all. */
const running = new Set<{ name: string; isWriting: boolean }>();

/** Marks the save as busy while the work runs. Whoever must not overlap looks at `isProcessing` first. */
export async function whileSaveBusy<T>(
  name: string,
  work: () => Promise<T>,
  { isWriting = false } = {},
): Promise<T> {
  const operation = { name, isWriting };
  running.add(operation);
  setSaveProcessingState();
  try {
    return await work();
  } finally {
    if (running.delete(operation)) setSaveProcessingState();
  }
}

/** As `whileSaveBusy`, for work that ends in a change of the text. */
export function whileSaveChanges<T>(name: string, work: () => Promise<T>): Promise<T> {
  return whileSaveBusy(name, () => saveChanges.run(work));
}

/** The writing to a file that is under way; empty without one. */
export const writingUnderWay = () => [...running].findLast(({ isWriting }) => isWriting)?.name ?? '';

/** Frees the save at once; what is still under way belongs to a save that is gone. */
export function dropSaveOperations(): void {
  running.clear();
  saveChanges.clear();
  setSaveProcessingState();
}

function setSaveProcessingState(): void {
  const isBusy = running.size > 0;
  saveEditorState.isProcessing = isBusy;
  void tellSaveFollowers((follower) => follower.busy?.(isBusy));
}
