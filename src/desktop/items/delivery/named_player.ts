import { byId, fieldText } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { setTarget } from '../../players/targets';
import { bridgeStatus } from '../../status/status_loop';

/** Binds a delivery section's choice of the named player; its ids begin with the prefix. */
export function wireNamedPlayer(prefix: 'bookmark' | 'bl4'): void {
  const name = () => setTarget(fieldText(`${prefix}TargetSelect`));
  byId(`${prefix}TargetSelect`).addEventListener('change', name);
  onPress(byId(`${prefix}SetTargetBtn`), name);
  onPress(byId(`${prefix}RefreshPlayersBtn`), () => bridgeStatus());
}
