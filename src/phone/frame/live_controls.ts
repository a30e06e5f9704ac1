import { all, maybeById } from '../../shared/dom/elements';
import { targetSelects } from '../connection/targets';
import { state } from '../state';

/** Reads of the inventory need the game as commands do. */
const READS = ['invRefresh', 'invEquipped', 'invBackpack'];

const choices = new Map<string, () => boolean>();

/** Names a control that is of use only after a choice on its screen, such as a picked map. */
export function enableOnlyWith(id: string, chosen: () => boolean): void {
  choices.set(id, chosen);
}

/** Whether the phone's relay leads to a desktop app that takes nothing but the AFK lobby. */
export const isAfkOnly = () => Boolean(state.connection.remote) && !state.remoteCommandsSupported;

/**
 * Decides which controls can be used now. Called after every change of the online state or of a choice that a control
 * needs.
 */
export function setLiveEnabled(): void {
  const { online } = state;
  const afkOnly = isAfkOnly();
  const live = new Set<Element>(all('[data-live], [data-live-optional]'));
  for (const id of [...READS, ...choices.keys()]) {
    const control = maybeById(id);
    if (control) live.add(control);
  }
  for (const control of live) {
    // Spawn commands ask for their risk first; that they also need the game is said when one is tapped.
    const ready = control.matches('[data-live][data-dev-risk]') ? state.dev.warningAccepted : online;
    const chosen = choices.get(control.id)?.() ?? true;
    control.toggleAttribute('disabled', !ready || !chosen || afkOnly);
  }
  if (afkOnly) for (const select of targetSelects()) select.disabled = true;
}
