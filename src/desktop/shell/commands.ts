import type { ActionId, LobbyAction } from '../../bridges/game_contract';
import { all } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { joinRecords } from '../../shared/records';
import { runAction } from './actions';

/** What a button does that carries an action's id in `data-action`. Further presses are ignored until it is done. */
type Command<Id extends ActionId = ActionId> = (action: Id, button: HTMLElement) => unknown;

type Commands = { [Id in ActionId]?: Command<Id> };

const registered: Commands = {};

/** Binds the buttons of these actions. Throws when another feature has taken one of them. */
export function addCommands(...tables: Commands[]): void {
  for (const table of tables) {
    joinRecords(registered, table);
    for (const [action, command] of Object.entries(table) as [ActionId, Command][])
      for (const button of all(`[data-action="${action}"]`)) onPress(button, () => command(action, button));
  }
}

/** One command for several actions. */
export function commandsFor<Id extends ActionId>(actions: Iterable<Id>, command: Command<Id>): Commands {
  return Object.fromEntries(Array.from(actions, (action) => [action, command]));
}

/** Sends an action that has no payload. One that is meant for a player does not compile. */
export const runPlainly = (action: LobbyAction) => runAction(action);

/** Throws when a button carries an action that no feature has taken, such as a misspelt one. */
export function checkCommands(): void {
  const actions = all('[data-action]').map(({ dataset }) => dataset.action!);
  const idle = actions.filter((action) => !Object.hasOwn(registered, action));
  if (idle.length) throw new Error(`No command for the buttons ${idle.join(', ')}.`);
}
