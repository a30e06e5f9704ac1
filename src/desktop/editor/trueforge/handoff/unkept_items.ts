import { guardUnwrittenEdits, reportUnwrittenEdits } from '../../shell/unwritten_edits';
import { shownSerial, type TrueforgeInstance, tfGeneratedHumanEl, trueforgeInstances } from '../instances';
import { onOutputChanged } from '../output/final_output';

/** The lines and serials that have left the builders: copied, or put into a save. */
const kept = new Set<string>();

/** Notes that an item can no longer be lost with its builder. */
export function keepItem(lineOrSerial: string): void {
  kept.add(lineOrSerial);
  reportUnwrittenEdits();
}

function holdsUnkeptItem(builder: TrueforgeInstance): boolean {
  const line = tfGeneratedHumanEl(builder).value.trim();
  const { given } = builder.item;
  // One that came as a serial still lies where it came from. A line without one was written here.
  const isAsGiven = Boolean(given?.serial) && line === given?.line;
  return line !== '' && !isAsGiven && !kept.has(line) && !kept.has(shownSerial(builder));
}

/** From now on the page is not left without a question while a builder alone holds an item. */
export function guardBuiltItems(): void {
  guardUnwrittenEdits(() => trueforgeInstances.some(holdsUnkeptItem));
  onOutputChanged(() => reportUnwrittenEdits());
}
