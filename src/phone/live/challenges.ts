import type { ActionId, Payload } from '../../bridges/game_contract';
import { confirmAction, showMessage, withdrawMessage } from '../../shared/dom/dialogs';
import { byId, fieldText, make } from '../../shared/dom/elements';
import { onPress } from '../../shared/dom/press';
import { fillListBox } from '../../shared/dom/select';
import { setText } from '../../shared/dom/status_text';
import { errorText, pretty } from '../../shared/text';
import { stayConnected } from '../connection/same_pc';
import { enableOnlyWith, setLiveEnabled } from '../frame/live_controls';
import { labelOf } from './commands';
import { inTurn } from './press_queue';
import { showResult } from './result_line';
import { messageOf, QUEUED, sendOnce } from './send';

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
  const buttons: Record<string, (about: string) => unknown> = {
    challengeLoad: loadChallenges,
    challengeSelected: (about) =>
      complete(about, 'Permanently complete these challenges for the live party?', 'complete_challenges', {
        challenge_ids: chosenIds(),
      }),
    challengeCategoryAll: completeCategory,
    challengeAll: (about) =>
      complete(
        about,
        'Permanently complete all non-UVH challenges for the live party?',
        'complete_challenges_all',
      ),
    challengeCancel: (about) => challengeCall(about, 'complete_challenges_cancel'),
    challengeStatus: (about) => challengeCall(about, 'complete_challenges_status'),
  };
  for (const [id, run] of Object.entries(buttons)) onPress(byId(id), () => run(labelOf(byId(id))));
}

async function complete(about: string, message: string, action: ActionId, payload?: Payload): Promise<void> {
  const check = stayConnected();
  if (await confirmAction({ message, action: 'Complete', danger: true }))
    await challengeCall(about, action, payload, check);
}

/** Without a category, the game would complete all challenges. */
async function completeCategory(about: string): Promise<void> {
  withdrawMessage(about);
  const category = fieldText('challengeCategory');
  if (!category) return showMessage('Enter a category first.', about);
  const message = `Permanently complete all challenges of “${category}” for the live party?`;
  await complete(about, message, 'complete_challenges', { category });
}

async function loadChallenges(about: string): Promise<void> {
  const found = await challengeCall<ChallengeList>(about, 'challenge_catalog_list', {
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
  about: string,
  action: ActionId,
  payload: Payload = {},
  check = stayConnected(),
): Promise<Body | undefined> {
  withdrawMessage(about);
  try {
    const reply = await inTurn([action], async () => {
      check();
      return sendOnce(action, payload);
    });
    setText(byId('challengeOutput'), pretty(reply.data));
    if (!reply.ok) throw new Error(messageOf(reply) || 'Challenge action failed.');
    const queued = reply.data.queued === true;
    showResult(messageOf(reply) || (queued ? QUEUED : `${action} sent.`), queued ? 'warning' : 'ok');
    return queued ? undefined : (reply.data as Body);
  } catch (error) {
    showMessage(errorText(error), about);
    return undefined;
  }
}
