import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { type LineKind, setLine } from '../../../shared/dom/status_text';
import { MaybeDone } from '../../../shared/outcome';
import { errorText } from '../../../shared/text';

type Operation<Result = unknown> = () => Promise<Result>;

/** Writes the library's status line. */
export function setLibraryStatus(text: string, kind: LineKind = 'ok'): void {
  setLine(byId('communityStatus'), text, kind);
}

/** Does what a button asks for, and shows what it throws. */
async function run(operation: Operation): Promise<void> {
  try {
    await operation();
  } catch (error) {
    setLibraryStatus(errorText(error), error instanceof MaybeDone ? 'warning' : 'bad');
  }
}

/**
 * Answers a way to have `run` do one operation at a time. The last choice wins: whatever else was asked for meanwhile
 * is dropped, and so is a second press of the same button.
 */
export function lastChoiceWins<Result>(run: (operation: Operation<Result>) => Promise<void>) {
  let waiting: Operation<Result> | undefined;
  let busy = false;
  let latest: Element | undefined;
  return async (operation: Operation<Result>, button?: Element): Promise<void> => {
    if (button && button === latest) return;
    latest = button;
    waiting = operation;
    if (busy) return;
    busy = true;
    while (waiting) {
      const next = waiting;
      waiting = undefined;
      await run(next);
    }
    busy = false;
    latest = undefined;
  };
}

/** Loads what the view is to show. */
export const showInLibrary = lastChoiceWins(async (operation) => {
  const panel = byId('communityFoldersPanel');
  panel.setAttribute('aria-busy', 'true');
  await run(operation);
  panel.removeAttribute('aria-busy');
});

/** Binds a button to what it has the view show. */
export function bindView(button: HTMLElement, operation: Operation): void {
  button.addEventListener('click', () => void showInLibrary(operation, button));
}

/** Binds buttons, by their ids, to what they do with the folder that is shown. */
export function bindOperations(operations: Record<string, Operation>): void {
  for (const [id, operation] of Object.entries(operations)) onPress(byId(id), () => run(operation));
}
