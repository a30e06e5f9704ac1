import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { type LineKind, setLine } from '../../../shared/dom/status_text';
import { MaybeDone } from '../../../shared/outcome';
import { errorText } from '../../../shared/text';

type Operation = () => Promise<unknown>;

let busy = false;
let waiting: Operation | undefined;

/** Writes the library's status line. */
export function setLibraryStatus(text: string, kind: LineKind = 'ok'): void {
  setLine(byId('communityStatus'), text, kind);
}

/** Runs an operation unless another one runs, and shows what it throws. */
export async function runInLibrary(operation: Operation): Promise<void> {
  if (busy) return;
  const panel = byId('communityFoldersPanel');
  busy = true;
  panel.setAttribute('aria-busy', 'true');
  try {
    await operation();
  } catch (error) {
    setLibraryStatus(errorText(error), error instanceof MaybeDone ? 'warning' : 'bad');
  }
  busy = false;
  panel.removeAttribute('aria-busy');
  const next = waiting;
  waiting = undefined;
  if (next) await runInLibrary(next);
}

/** Runs an operation now, or else after the one that runs; of several that wait only the last counts. */
export function runWhenFree(operation: Operation): void {
  if (busy) waiting = operation;
  else void runInLibrary(operation);
}

/** Binds buttons, by their ids, to operations of the library. */
export function bindOperations(operations: Record<string, Operation>): void {
  for (const [id, operation] of Object.entries(operations)) onPress(byId(id), () => runInLibrary(operation));
}
