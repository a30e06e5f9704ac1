import { byId } from '../../shared/dom/elements';
import { leadTo, whenShown } from '../frame/screens';
import { state } from '../state';

/** Has the home screen show the way to the PC while there is no connection. It stands below the card of Windows tools. */
export function wireHome(): void {
  const connect = byId('homeConnectBtn');
  whenShown('home', () => state.online || leadTo(connect, connect));
}
