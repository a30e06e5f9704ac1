/** What is lost with the page: a whole sentence, or nothing when there is nothing to lose now. */
type Loss = () => string;

const kept: Loss[] = [];
const running = new Set<Loss>();

/** Registers something that the page alone holds, such as codes that were pasted and not saved. */
export function wouldBeLost(loss: Loss): void {
  kept.push(loss);
}

/** Does work that stops when the page is left. Its progress names the work and says how far it is. */
export async function endsWithPage<Result>(progress: Loss, work: () => Promise<Result>): Promise<Result> {
  running.add(progress);
  try {
    return await work();
  } finally {
    running.delete(progress);
  }
}

/** How far the work is that would be cut off now. */
export const workNow = () => [...running].map((progress) => progress());

/** Everything that would be lost now. */
export const lossesNow = () => [...workNow(), ...kept.map((loss) => loss()).filter(Boolean)];
