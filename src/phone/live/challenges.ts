import type { ActionId, Payload } from '../../bridges/game_contract';
import { confirmAction, showMessage } from '../../shared/dom/dialogs';
import { byId, fieldText, make } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { fillListBox } from '../../shared/dom/select';
import { setText } from '../../shared/dom/status_text';
import { errorText, pretty } from '../../shared/text';
import { enableOnlyWith, setLiveEnabled } from '../frame/live_controls';
import { state } from '../state';
import { showResult } from './result_line';
import { messageOf, QUEUED, sendOnce, whileBusy } from './send';

interface ChallengeList {
  entries?: { id: string; amount?: number }[];
  categories?: string[];
}

const chosenIds = () =>
  [...byId<HTMLSelectElement>('challengeList').selectedOptions].map(({ value }) => value);

/** Binds the card that completes challenges for the party. */
export function wireChallenges(): void {
  enableOnlyWith('challengeSelected', () => chosenIds().length > 0);
  byId('challengeList').addEventListener('change', setLiveEnabled);
  const buttons: Record<string, () => unknown> = {
    challengeLoad: loadChallenges,
    challengeSelected: () => challengeCall('complete_challenges', { challenge_ids: chosenIds() }, true),
    challengeCategoryAll: () =>
      challengeCall('complete_challenges', { category: fieldText('challengeCategory') }, true),
    challengeAll: () => challengeCall('complete_challenges_all', {}, true),
    challengeCancel: () => challengeCall('complete_challenges_cancel'),
    challengeStatus: () => challengeCall('complete_challenges_status'),
  };
  for (const [id, run] of Object.entries(buttons)) onPress(byId(id), run);
}

async function loadChallenges(): Promise<void> {
  const found = await challengeCall<ChallengeList>('challenge_catalog_list', {
    category: fieldText('challengeCategory'),
    search: fieldText('challengeSearch'),
  });
  // A reply without a list says nothing about the challenges.
  if (!Array.isArray(found?.entries)) return;
  const { entries, categories = [] } = found;
  const choices = entries.map(({ id, amount }) => ({ value: id, label: `${id} (x${amount || 1})` }));
  fillListBox(byId<HTMLSelectElement>('challengeList'), choices);
  byId('challengeCategories').replaceChildren(...categories.map((value) => make('option', { value })));
  setLiveEnabled();
}

/** Sends a challenge command and answers what the game said; nothing when it was refused, waits or was not sent. */
async function challengeCall<Body>(
  action: ActionId,
  payload: Payload = {},
  confirmed = false,
): Promise<Body | undefined> {
  if (!state.online || state.busy) return undefined;
  const question = 'Permanently complete these challenges for the live party?';
  if (confirmed && !(await confirmAction({ message: question, action: 'Complete', danger: true })))
    return undefined;
  try {
    const reply = await whileBusy(() => sendOnce(action, payload));
    setText(byId('challengeOutput'), pretty(reply.data));
    if (reply.ok && reply.data.queued) {
      showResult(messageOf(reply) || QUEUED, 'warning');
      return undefined;
    }
    if (reply.ok) {
      showResult(messageOf(reply) || `${action} sent.`, 'ok');
      return reply.data as Body;
    }
    showMessage(messageOf(reply) || 'Challenge action failed.');
  } catch (error) {
    showMessage(errorText(error));
  }
  return undefined;
}
