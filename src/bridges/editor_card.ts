/** What the editor posts as `qeltEditorCard`, for the live card beside it. */
export interface CardReport {
  /** The id of the tab that it shows. */
  tab: string;
  /** The different serials in the outputs of that tab. */
  serials: string[];
}

export const MOST_REPORTED = 100;
