/** What the Modded builder keeps out of sight in the simple view. What is picked is always shown. */
import type { RootDefinition } from '../../gamedata/record';

const GADGET = /turret|terminal/i;

/** Whether a root is a turret or a terminal. */
export const miIsTurretOrTerminalGadgetRoot = ({ key, inv, basetype }: RootDefinition) =>
  GADGET.test(`${key} ${inv} ${basetype}`);

/** Whether the simple view has no card for an empty slot of a root. It lists no turrets, but one may come from a save. */
export const isAdvancedSlot = (root: RootDefinition, slot: string) =>
  !miIsTurretOrTerminalGadgetRoot(root) && (slot === 'endgame' || GADGET.test(slot));
