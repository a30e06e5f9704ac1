/*
 * Connects the spawner screen's buttons to the live commands. All of them share one payload
 * builder, which reads the form at the time of the press and throws when a needed field is empty,
 * so that nothing is sent. Replies and refusals end up in the same output box.
 */
import type { ActionData, ActionId, Payload } from '../../bridges/game_contract';
import { showMessage } from '../../shared/dom/dialogs';
import { all, byId, fieldText } from '../../shared/dom/elements';
import { pageFields } from '../../shared/dom/form_fields';
import { setText } from '../../shared/dom/status_text';
import { logoTextOf, NEEDS_ACTOR, spawnerPayload } from '../../shared/game/spawner_payload';
import { pretty } from '../../shared/text';
import { actionOf, addCommands } from '../live/commands';
import { state } from '../state';
import { wireActorBrowser } from './actor_browser';

const LOGO_LINES = ['devLogoLine1', 'devLogoLine2', 'devLogoLine3'];

/** Binds the spawner's screen. */
export function wireDevSpawner(): void {
  wireActorBrowser();
  byId('devLogoUseSelected').addEventListener('click', useActorForLogo);
  addCommands(all('[data-screen="spawn"] [data-live]').map(actionOf), {
    payload: buildDevSpawnerPayload,
    // The game's data is preferred; the message stands in when there is none.
    after: ({ data, message }) => showSpawnerOutput(data ?? message),
  });
}

/** Shows a message, or the game's whole reply, which is not translated. */
export function showSpawnerOutput(result: string | ActionData): void {
  const output = byId('devSpawnerOutput');
  output.toggleAttribute('data-i18n-ui', typeof result === 'string');
  setText(output, pretty(result));
}

/**
 * A typed name wins over the tapped one. Emptying the field does not clear the choice: the last
 * tapped actor then counts again.
 */
const chosenActor = () => fieldText('devAiName') || state.dev.selected;

function buildDevSpawnerPayload(action: ActionId): Payload {
  const actor = chosenActor();
  const logoText = logoTextOf(LOGO_LINES.map(fieldText));
  // Only the actions in `NEEDS_ACTOR` are stopped here; others go out without an actor.
  if (!actor && NEEDS_ACTOR.includes(action)) refuse('Select an actor from the browser first.');
  if (!logoText && action === 'dev_spawner_barrel_logo') refuse('Enter Barrel Logo text lines first.');
  return spawnerPayload(pageFields, { actor, logoText, clamped: false });
}

/** Ends a press for which something is missing. What an earlier one has brought must not pass for its result. */
function refuse(missing: string): never {
  // Shown before the throw, which ends the function.
  showSpawnerOutput(missing);
  throw new Error(missing);
}

function useActorForLogo(): void {
  const actor = chosenActor();
  if (actor) byId<HTMLInputElement>('devLogoActor').value = actor;
  else showMessage('Select an actor first.');
}
