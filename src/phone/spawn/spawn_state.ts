/** The spawner's screen. Nothing of it is stored, so the risk is accepted anew in each run of the app. */
export const devState = {
  /** The actors' names by category. */
  categories: new Map<string, string[]>(),
  filtered: [] as string[],
  /** The actor that was last tapped. */
  selected: '',
  page: 1,
  warningAccepted: false,
};
