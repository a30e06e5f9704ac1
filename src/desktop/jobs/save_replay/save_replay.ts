import { callHost, type HostReply, hostOffers } from '../../../bridges/desktop_contract';
import type { Payload } from '../../../bridges/game_contract';
import { byId, fieldText } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { fillSelect } from '../../../shared/dom/select';
import { setLine, setText } from '../../../shared/dom/status_text';
import { isUnknown, type Unknown } from '../../../shared/outcome';
import { readUntilThere } from '../../../shared/read_until_there';
import { failureText, isChecked, setDisabled } from '../job_panel';
import { replayLocked, saveReplay, statusAfter, statusText } from './replay_status';

/** Where a replay would begin. */
export interface ReplaySelection {
  mission?: string;
  checkpoint?: number;
}

type Reply = HostReply<'saveReplay'>;

const UNSUPPORTED = 'This desktop build does not support save-backed replay.';
/** The requests that answer with the status. */
const STATUS_ACTIONS = ['start', 'advance', 'status', 'stop', 'restore', 'bookmark_start'];

const BUTTONS = {
  missionSaveReplayCheck: 'advance',
  missionSaveReplayStop: 'stop',
  missionReplayLockStop: 'stop',
  missionSaveReplayPicker: 'picker',
  missionSaveReplayBackup: 'backup',
  missionSaveReplayRestore: 'restore',
};
const BOOKMARK_BUTTONS = {
  missionBookmarkRefresh: 'bookmark_list',
  missionBookmarkSave: 'bookmark_save',
  missionBookmarkReplay: 'bookmark_start',
};

let updatePanel: () => void;
/** Counts the user's requests, so that a reading from before one is dropped. */
let requests = 0;
let reading = false;
/** Why the user's last request failed. The next reading of the status must not wipe that out unread. */
let refusal = '';

const fog = () => ({ fog_mode: fieldText('missionReplayFog') || 'leave' });

/** Whether replays are set up in the save, not in the running game. */
export const saveMode = () => fieldText('missionReplayMethod') === 'save';

/** Binds the controls of the save-backed replay. `update` redraws the whole Missions panel. */
export function wireSaveReplay(update: () => void): void {
  updatePanel = update;
  for (const [id, action] of Object.entries(BUTTONS)) onPress(byId(id), () => request(action));
  for (const [id, action] of Object.entries(BOOKMARK_BUTTONS)) onPress(byId(id), () => bookmark(action));
  void readReplayStatus().then(() => readUntilThere(() => bookmark('bookmark_list')));
}

/** Has the PC set the save to this starting point and reload the character. */
export async function startSaveReplay({ mission, checkpoint }: ReplaySelection): Promise<void> {
  await request('start', {
    mission,
    checkpoint,
    acknowledge_shared_progress: true,
    automatic: true,
    ...fog(),
  });
}

/** Reads how far the setup is. It locks no control meanwhile: that would close a list the user has open. */
export async function readReplayStatus(): Promise<void> {
  if (reading || saveReplay.pending) return;
  reading = true;
  const asked = requests;
  const reply = await callHost('saveReplay', 'status', {});
  reading = false;
  if (asked !== requests) return;
  const before = saveReplay.status.state;
  const known = statusAfter(
    saveReplay.status,
    isAnswer(reply) ? reply : { ok: false, message: problemOf(reply) },
  );
  if (known.state !== before) refusal = '';
  saveReplay.status = known;
  updatePanel();
}

const isAnswer = (reply: Reply): reply is Exclude<Reply, Unknown> =>
  reply.ok || (!reply.unknown && reply.failure === 'refused');

function problemOf(reply: Reply): string {
  if (reply.ok) return '';
  if (isUnknown(reply))
    return `Result unknown: ${failureText(reply.reason)}. Check progress before repeating.`;
  if (reply.failure === 'missing') return UNSUPPORTED;
  return reply.message || 'The action was not confirmed.';
}

async function request(action: string, payload: Payload = {}): Promise<Reply> {
  requests++;
  saveReplay.pending++;
  updatePanel();
  const reply = await callHost('saveReplay', action, payload);
  if (isAnswer(reply) && STATUS_ACTIONS.includes(action))
    saveReplay.status = statusAfter(saveReplay.status, reply);
  if (!action.startsWith('bookmark_')) refusal = problemOf(reply);
  saveReplay.pending--;
  updatePanel();
  return reply;
}

/** Does something with the bookmarks, and lists them as they are then. Answers whether the PC has answered. */
async function bookmark(action: string): Promise<boolean> {
  if (!hostOffers('saveReplay')) return true;
  if (saveReplay.pending) return false;
  const list = byId<HTMLSelectElement>('missionBookmarkSelect');
  const known = new Set([...list.options].map(({ value }) => value));
  const name = fieldText('missionBookmarkName');
  const reply = await request(action, {
    id: list.value,
    name,
    acknowledge_shared_progress: isChecked('missionSharedAck'),
    automatic: true,
    ...(action === 'bookmark_start' && fog()),
  });
  const { ok, message, bookmarks } = isUnknown(reply) ? { ok: false, message: problemOf(reply) } : reply;
  const added = action === 'bookmark_save' ? bookmarks?.filter(({ id }) => !known.has(id)) : [];
  // The next load means the state that was saved just now.
  const saved = added?.find((one) => one.name === name) ?? added?.at(-1);
  const choices = bookmarks?.map(({ id, name, mission, world, exactLocation }) => ({
    value: id,
    label: `${name} — ${mission} (${world}; ${exactLocation === false ? 'spawn station' : 'exact position'})`,
    data: true,
  }));
  if (choices)
    fillSelect(list, choices.length ? choices : [{ value: '', label: 'No bookmarks yet' }], saved?.id);
  setLine(
    byId('missionBookmarkOutput'),
    message || (ok ? 'Bookmarks refreshed.' : 'Bookmark action failed.'),
    ok ? undefined : 'bad',
  );
  updatePanel();
  return isAnswer(reply);
}

/** Draws the lock and the controls of the save-backed replay. */
export function updateSaveReplay(chosen: ReplaySelection): void {
  const { status, pending } = saveReplay;
  const active = replayLocked();
  const held = pending > 0 || active;
  byId('missionReplayLock').hidden = !active;
  setText(
    byId('missionReplayLockMessage'),
    active
      ? `Save-backed replay setup is ${status.state || 'open'}. Mission completion and Full game are paused until you stop this setup. Any verified pre-replay backup is retained.`
      : '',
  );
  for (const id of ['missionSaveReplayControls', 'missionReplayFogOptions']) byId(id).hidden = !saveMode();
  for (const id of ['missionPracticeStop', 'missionPracticeStatus']) byId(id).hidden = saveMode();
  const earlier =
    status.state === 'ready' &&
    (status.mission !== chosen.mission || status.checkpoint !== chosen.checkpoint);
  const text = `${earlier ? 'Previous replay setup: ' : ''}${statusText(status)}`;
  setLine(
    byId('missionSaveReplayOutput'),
    refusal || text,
    refusal || status.ok === false ? 'bad' : undefined,
  );
  setDisabled({
    missionReplayLockStop: pending || !active,
    missionSaveReplayStop: pending || !active,
    missionSaveReplayBackup: !status.backupAvailable,
    missionSaveReplayRestore: held || !status.backupAvailable,
    missionSaveReplayPicker: pending,
    missionReplayMethod: held,
    missionReplayFog: held,
    missionBookmarkSave: held || !hostOffers('saveReplay'),
    missionBookmarkReplay: held || !isChecked('missionSharedAck') || !fieldText('missionBookmarkSelect'),
  });
}
