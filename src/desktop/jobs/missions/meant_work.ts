import type { ActionId, Payload } from '../../../bridges/game_contract';
import { confirmAction } from '../../../shared/dom/dialogs';
import { sameData } from '../../../shared/records';
import { askGame } from '../job_panel';
import { missionFacts, panel, report, say } from './panel';
import { type MissionEntry, type MissionPreview, type ObjectivePreview, soleEntry } from './records';
import { chosenMission, chosenWork } from './refresh';

// While the panel is open, the host plays on and tracks other missions. So what is about to be changed for the whole
// lobby is read anew at the press, and the user is asked when it isn't what he sees.

const read = <Reply extends { ok?: boolean; message?: string }>(action: ActionId, payload: Payload) =>
  askGame<Reply>(action, payload, (message) => say(message, 'warning')).catch(
    () => ({ ok: false, message: 'Nothing was sent. The game did not answer.' }) as Reply,
  );

const goOn = (title: string) =>
  confirmAction({ message: `The game has this here now: ${title}. Go on with it?`, action: 'Go on' });

const named = (missions: readonly MissionEntry[] = []) => missions.map(({ name }) => name).join();

/** What there is to work on at this moment; nothing when the game refuses, or the user means something else. */
export async function missionsNow(): Promise<MissionPreview | undefined> {
  const shown = panel.preview?.missions;
  const work = chosenWork();
  const preview = await read<MissionPreview>('mission_preview', work);
  const { ok, missions = [] } = preview;
  if (!ok || !missions.length) {
    report({ ...preview, ok: false });
    return undefined;
  }
  // Whoever chooses anything else means whatever is in it.
  const isMeant = !['current', 'bounty'].includes(work.scope) || named(missions) === named(shown);
  return isMeant || (await goOn(missions.map(({ title }) => title).join(', '))) ? preview : undefined;
}

/** The chosen objective as the game knows it at this moment, or the one that it has in its place. */
export async function objectiveNow(): Promise<Payload | undefined> {
  const shown = soleEntry(panel.preview);
  const which = chosenMission();
  const { objectiveToken } = missionFacts();
  const chosen = panel.objectivePreview?.objectives?.find(({ token }) => token === objectiveToken);
  const mission = soleEntry(await read<MissionPreview>('mission_preview', chosenWork()));
  const preview = await read<ObjectivePreview>('mission_objective_preview', which);
  const { ok, objectives = [], preview_id } = preview;
  const same =
    objectives.find((objective) => sameData(objective, chosen)) ??
    objectives.find(({ title }) => title === chosen?.title);
  const next = same ?? objectives[0];
  if (!ok || !next) {
    report({ ...preview, ok: false });
    return undefined;
  }
  const isMeant = same !== undefined && mission?.name === shown?.name;
  const isWanted = isMeant || (await goOn([mission?.title, next.title].filter(Boolean).join(' — ')));
  return isWanted ? { preview_id, objective_token: next.token } : undefined;
}
