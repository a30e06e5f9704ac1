/** What the Modded builder keeps out of sight in the simple view. Lines that are out of sight stay in the item. */
import type { RootDefinition } from '../../gamedata/record';

const GADGET = /turret|terminal/i;

/** Whether a root is a turret or a terminal. */
export const miIsTurretOrTerminalGadgetRoot = ({ key, inv, basetype }: RootDefinition) =>
  GADGET.test(`${key} ${inv} ${basetype}`);

/** Whether the simple view has no card for a slot of a root. */
export const isAdvancedSlot = (root: RootDefinition, slot: string) =>
  slot === 'endgame' || GADGET.test(slot) || miIsTurretOrTerminalGadgetRoot(root);
