import { byId } from '../../../shared/dom/elements';
import { markPressed } from '../../../shared/dom/press';
import { setLine, setText } from '../../../shared/dom/status_text';
import { errorText } from '../../../shared/text';
import { whenControlSought } from '../../finder/finder_jump';
import { tabOf, whenTabShown } from '../../shell/tabs';
import { state } from '../../state';
import { wireFullProgress } from '../full_progress/full_progress';
import { askGame, bindButtons, bridgeCall, failureText } from '../job_panel';
import { isOpen, isRunning } from '../long_job';
import { replayLocked } from '../save_replay/replay_status';
import { readReplayStatus, wireSaveReplay } from '../save_replay/save_replay';
import { JOB_BUTTONS } from './jobs';
import { wireNameList } from './name_list';
import { panel, renderPracticeChoices, report, say, tracks, update } from './panel';
import { refresh, refreshQuietly, syncStatuses } from './refresh';
import { accessReport } from './reports';
import { revealControl, wireViews } from './views';

const STATUS_EVERY = 1500;

let isInSight = false;
let syncing = false;
let wasLocked = false;

/** Binds the Missions panel with its three views. */
export function wireMissions(): void {
  const root = byId('missionToolViews').closest('.panel')!;
  wireViews();
  wireFullProgress();
  wireNameList(refresh);
  wireSaveReplay(followReplay);
  bindButtons(
    {
      ...JOB_BUTTONS,
      missionPreviewBtn: refresh,
      missionDlcBtn: checkAccess,
      dialogueSkipToggle: () => dialogueSkip('dialogue_skip_toggle'),
      dialogueSkipStatus: () => dialogueSkip('dialogue_skip_status'),
    },
    (error) => say(errorText(error), 'bad'),
  );
  byId('missionReplayMethod').addEventListener('change', () => renderPracticeChoices());
  root.addEventListener('change', update);
  whenControlSought(revealControl);
  update();
  // The game is asked when somebody looks.
  new IntersectionObserver((sightings) => {
    isInSight = sightings.at(-1)!.isIntersecting;
    panel.outdated ||= !panel.preview;
    void look();
  }).observe(root);
  whenTabShown({ name: 'missions', tabs: [tabOf(root)], run: readMissionsAnew });
  setInterval(followJobs, STATUS_EVERY);
}

/** A replay that is set up in the save changes the missions behind the panel's back. */
function followReplay(): void {
  const ended = wasLocked && !replayLocked();
  wasLocked = replayLocked();
  if (ended && !panel.activeOperation) void refresh();
  else update();
}

/** Has the missions read again, now or when they come in sight, as when the game is back. */
export function readMissionsAnew(): Promise<void> {
  // A second reading right after one that is under way would lock the buttons again, under somebody's hand.
  panel.outdated ||= !panel.refreshing;
  return look();
}

/** Reads the missions where those in sight may be old, and tells of a job that waits for the user. */
async function look(): Promise<void> {
  if (!isInSight || !panel.outdated || panel.activeOperation || panel.refreshing) return;
  await refreshQuietly();
  const open = Object.values(tracks).find(({ job }) => isOpen(job));
  if (open?.job && !panel.activeOperation) report(open.job);
}

/** Follows what goes on without this page driving it. */
async function followJobs(): Promise<void> {
  if (document.hidden) return;
  const displayed = byId('missionToolViews').getClientRects().length > 0;
  if (displayed || replayLocked()) void readReplayStatus();
  // One lost request is ordinary on a phone.
  if (state.bridgeOnline) void look();
  const running = Object.values(tracks).some(({ job }) => isRunning(job));
  if (!displayed || !running || syncing || panel.activeOperation || panel.refreshing) return;
  syncing = true;
  // One lost answer is ordinary, and the next is asked for soon.
  const changed = await syncStatuses().catch(() => false);
  syncing = false;
  if (changed) await refresh();
}

async function checkAccess(): Promise<void> {
  const reply = await askGame<{ ok?: boolean; packs?: Parameters<typeof accessReport>[0] }>(
    'mission_dlc_status',
    {},
    (message) => say(message, 'warning'),
  );
  if (reply.ok) say(accessReport(reply.packs));
  else report(reply);
}

async function dialogueSkip(action: string): Promise<void> {
  const [toggle, note] = [byId('dialogueSkipToggle'), byId('dialogueSkipNote')];
  try {
    const { enabled, message } = await bridgeCall<{ enabled?: unknown; message?: string }>(
      'quick_menu_action',
      { action },
    );
    const known = typeof enabled === 'boolean';
    setLine(
      note,
      message || 'Dialogue skip status unavailable. Check again before toggling.',
      known ? undefined : 'warning',
    );
    if (!known) return;
    markPressed(toggle, enabled, 'is-on');
    setText(toggle, enabled ? 'Dialogue skip: on' : 'Dialogue skip: off');
  } catch (error) {
    setLine(
      note,
      `Dialogue skip result unknown: ${failureText(error)}. Check status before toggling again.`,
      'warning',
    );
  }
}
