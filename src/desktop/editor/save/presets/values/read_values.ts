import { tryParse } from '../../../yaml/kept_parse';
import { childrenOf, topBlock } from '../../text/blocks';

/**
 * The part of a save that holds the character's values; nothing when it cannot be read by itself. The fields follow
 * every change, and a long player's items and missions would take far longer to parse than all the rest.
 */
export function readValues(text: string): unknown {
  const state = topBlock(text, 'state');
  if (!state) return undefined;
  const members = childrenOf(text, state).filter(({ key }) => key !== 'inventory');
  const globals = topBlock(text, 'globals');
  const parts = [{ start: state.start, end: state.bodyStart }, ...members, ...(globals ? [globals] : [])];
  const parsed = tryParse(parts.map(({ start, end }) => text.slice(start, end)).join('\n'));
  return parsed.ok ? parsed.document : undefined;
}
