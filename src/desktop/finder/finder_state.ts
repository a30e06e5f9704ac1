/** What others need to know of the finder. */
export const finderState = {
  /** The user has gone somewhere by the finder, so a tour that starts by itself must not lead away. */
  finderNavigated: false,
};
