/*
 * Turns the problem form and, if wanted, the state of the app, the game and its log into one
 * redacted text, which is previewed and then copied, saved or put into a GitHub issue draft. The
 * three ways of sharing take the text of the preview, and have it built first if there is none.
 * Input in the form raises state.reportRevision and empties the preview, which also voids a build
 * still waiting for diagnostics. sharedRevision holds the revision last handed on, so a newer one
 * counts as unsent. Names from game statuses are stored on the way, because the redaction needs
 * them.
 */
import { callHost, hostOffers } from '../../../bridges/desktop_contract';
import type { GameStatus } from '../../../bridges/game_contract';
import { originalText } from '../../../i18n/page_translator';
import { addressOf } from '../../../shared/addresses';
import { createBrowserStore } from '../../../shared/browser_store';
import { copyToClipboard } from '../../../shared/dom/clipboard';
import { byId, fieldText } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { fieldsOf, listOf } from '../../../shared/loose_data';
import { isUnknown } from '../../../shared/outcome';
import { textOf } from '../../../shared/text';
import { LINK_NOT_OPENED, openLink } from '../../shell/links';
import { wouldBeLost } from '../../shell/page_losses';
import { state } from '../../state';
import { say, sayOutcome, sayUnknown, wentUnanswered } from '../host_results';
import { refreshVersionInfo } from '../updates/versions_view';
import { redactReportText } from './redaction';
import { appLines, composeReport, gameLines, issueDraft } from './report_text';

const STATUS = 'reportStatus';
const TITLE = 'reportTitle';
const LOG_LINES = 80;
/**
 * In characters, counted from the end of the log. composeReport cuts the whole report at 24,000
 * and puts diagnostics last, so a long description pushes out the log first.
 */
const LONGEST_LOG = 6000;
const STATUS_LIMIT = 4000;
/**
 * The keys become the report's headings in this order, the values are the ids of the fields.
 * unsharedReport goes through the same ids, so a section added here is also guarded against loss.
 */
const SECTIONS = {
  Description: 'reportDescription',
  'Reproduction Steps': 'reportSteps',
  'Expected Behavior': 'reportExpected',
  'Actual Behavior': 'reportActual',
  'Optional Notes': 'reportNotes',
};

/** Who was in the party lately, the latest first: the log still names those who have left, also after a restart. */
const playerNames = createBrowserStore<readonly string[]>({
  key: 'qelt.report.playerNames.v1',
  read: (stored) => listOf(stored).map(textOf),
});
const MOST_NAMES = 200;

/** Notes whose names a report must not hold. */
export function notePlayerNames({ players }: GameStatus): void {
  const present = listOf(players)
    .map((player) => textOf(fieldsOf(player).name))
    .filter(Boolean);
  // One new name moves the whole present party to the front: C and D present with A, B, C stored
  // gives C, D, A, B. Beyond the limit, names drop off the end. If everyone is known already, the
  // same array goes back and the order stays.
  playerNames.change((names) =>
    present.every((name) => names.includes(name))
      ? names
      : [...new Set([...present, ...names])].slice(0, MOST_NAMES),
  );
}

/** The state of the form that was last copied, saved or handed on. */
let sharedRevision = 0;

function unsharedReport(): string {
  // Only the title and the sections count as written work; a changed kind alone gives no warning.
  const isBlank = [TITLE, ...Object.values(SECTIONS)].every((id) => !fieldText(id));
  return isBlank || state.reportRevision === sharedRevision
    ? ''
    : 'Your report to the developer has not been sent or saved.';
}

/** Binds the report form. */
export function wireReport(): void {
  wouldBeLost(unsharedReport);
  byId('reportForm').addEventListener('input', dropPreview);
  onPress(byId('reportPreviewBtn'), async () => {
    if (await buildReportPreview()) byId<HTMLDetailsElement>('reportPreviewFold').open = true;
  });
  const ways = {
    reportCopyBtn: copyReportPreview,
    reportSaveBtn: saveReportPreview,
    reportGithubBtn: openReportIssue,
  };
  for (const [id, share] of Object.entries(ways))
    onPress(byId(id), async () => {
      // A preview that is still there goes out unchanged, so what is shared is what was shown.
      const text = state.reportPreviewText || (await buildReportPreview());
      // Taken before the wait, as the user can type while the report is being shared. If revision
      // 4 is saved while an edit makes it 5, sharedRevision becomes 4 and the edit still counts as
      // unsent.
      const revision = state.reportRevision;
      if (text && (await share(text))) sharedRevision = revision;
    });
}

function showPreview(text: string): void {
  state.reportPreviewText = text;
  byId('reportPreview').textContent = text;
}

function dropPreview(): void {
  state.reportRevision++;
  showPreview('');
  say(STATUS, 'Report changed. Refresh preview before sharing.', 'warning');
}

/** Builds and shows the report; nothing when the form was edited meanwhile. */
async function buildReportPreview(): Promise<string> {
  // Collecting diagnostics can take seconds. The fields are read after that wait, with no further
  // wait in between, so they belong to the revision just checked.
  const revision = state.reportRevision;
  const wanted = byId<HTMLInputElement>('reportIncludeDiagnostics').checked;
  const diagnostics = wanted ? await collectReportDiagnostics() : '';
  if (revision !== state.reportRevision) return '';
  const sections = Object.fromEntries(Object.entries(SECTIONS).map(([label, id]) => [label, fieldText(id)]));
  const form = { kind: fieldText('reportKind'), title: fieldText(TITLE), sections };
  // The names are read only now, since collecting diagnostics may have added the present party.
  showPreview(composeReport(form, diagnostics, playerNames.current()));
  say(STATUS, 'Report preview refreshed.', 'ok');
  return state.reportPreviewText;
}

async function collectReportDiagnostics(): Promise<string> {
  // If the versions still can't be had, the report is built all the same and gives them as
  // unknown.
  if (!state.versionInfo) await refreshVersionInfo();
  const tabButton = document.querySelector('.tab-bar .active');
  const tab = textOf(tabButton && originalText(tabButton));
  // The order matters: askGame notes who is playing before readLog redacts the log with those
  // names.
  return [...appLines(state.versionInfo ?? {}, tab), ...(await askGame()), ...(await readLog())].join('\n');
}

async function askGame(): Promise<string[]> {
  const reply = await callHost('bridgeRequest', { method: 'GET', path: '/status', timeoutMs: STATUS_LIMIT });
  // Without an answer a line saying so takes the place of the game's details, and the report goes
  // on.
  if (wentUnanswered(reply)) return [`Bridge status: unavailable (${reply.message})`];
  // The status comes either under data or as the reply itself.
  const status = (reply.data ?? reply) as GameStatus;
  notePlayerNames(status);
  return gameLines(status);
}

async function readLog(): Promise<string[]> {
  const log = await callHost('readSdkLogTail', { lines: LOG_LINES });
  if (!log.ok) return [`Recent SDK log lines unavailable: ${log.message}`];
  if (!log.text) return [];
  // Redacted before the cut, which could leave half a path that no rule knows.
  return [
    '',
    'Recent filtered SDK log lines:',
    redactReportText(log.text, playerNames.current()).slice(-LONGEST_LOG),
  ];
}

async function copyReportPreview(text: string): Promise<boolean> {
  const isCopied = await copyToClipboard(text);
  if (isCopied) say(STATUS, 'Report copied.', 'ok');
  else say(STATUS, 'The report could not be copied. Select it in the preview instead.', 'bad');
  return isCopied;
}

async function saveReportPreview(text: string): Promise<boolean> {
  if (!hostOffers('saveReportFile')) {
    say(STATUS, 'Save is not available in this build.', 'bad');
    return false;
  }
  const reply = await callHost('saveReportFile', text);
  if (isUnknown(reply)) sayUnknown(STATUS, 'The report may have been saved.', reply);
  else sayOutcome(STATUS, reply, reply.ok ? 'Save finished.' : 'The report was not saved.', 'warning');
  return reply.ok;
}

async function openReportIssue(text: string): Promise<boolean> {
  const { address, isWhole } = issueDraft(addressOf('newIssue'), text, fieldText('reportKind'));
  // Copied only when the draft can't hold everything, so that otherwise the user's clipboard stays
  // as it was. It comes before the link is opened, while the page still has the focus that
  // browsers want for clipboard writes.
  const isCopied = !isWhole && (await copyToClipboard(text));
  if (!(await openLink(address))) {
    say(STATUS, LINK_NOT_OPENED, 'bad');
    return false;
  }
  if (isWhole)
    say(
      STATUS,
      'Opened a GitHub issue draft. Review it, attach screenshots/logs if needed, then click Submit new issue on GitHub.',
      'ok',
    );
  else if (isCopied)
    say(
      STATUS,
      'Opened a GitHub issue draft with the beginning of your report. The whole report is in the clipboard: paste it over the text of the draft.',
      'warning',
    );
  else
    say(
      STATUS,
      'Opened a GitHub issue draft with the beginning of your report. Click Copy Report, then paste the whole report over the text of the draft.',
      'warning',
    );
  // A draft with only the beginning counts as shared only if the clipboard has the rest.
  return isWhole || isCopied;
}
