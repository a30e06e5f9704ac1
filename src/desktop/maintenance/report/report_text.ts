import type { VersionInfo } from '../../../bridges/desktop_contract';
import type { GameStatus } from '../../../bridges/game_contract';
import { listOf } from '../../../shared/loose_data';
import { oneLine, wholeTextNumber } from '../../../shared/text';
import { redactReportText } from './redaction';

const LONGEST_REPORT = 24_000;
/** GitHub refuses longer addresses. */
const LONGEST_ADDRESS = 8191;
const LONGEST_TITLE = 200;
const CUT = '\n\n(Cut off here. Paste the whole report over this text.)';

/** What the user wrote. */
interface ReportForm {
  kind: string;
  title: string;
  /** Each section's text under its heading, in order. */
  sections: Record<string, string>;
}

const kindLabel = (kind: string) => (kind === 'feature' ? 'Feature request' : 'Bug report');
const safeReportTitle = ({ kind, title }: ReportForm) => oneLine(title) || kindLabel(kind);
const reportField = ([label, text]: [string, string]) => `## ${label}\n${text.trim() || '_Not provided._'}`;
const known = (value: unknown) => value || 'unknown';
const yesNo = (flag: unknown) => (flag === true ? 'yes' : 'no');

/** The report as Markdown, redacted as a whole. */
export function composeReport(form: ReportForm, diagnostics: string, playerNames: readonly string[]): string {
  const pieces = [
    `# ${safeReportTitle(form)}`,
    `Type: ${kindLabel(form.kind)}`,
    '',
    ...Object.entries(form.sections).map(reportField),
    ...(diagnostics ? ['## Redacted Diagnostics', diagnostics] : []),
  ];
  return redactReportText(pieces.join('\n\n'), playerNames).slice(0, LONGEST_REPORT);
}

/**
 * The address of an issue draft, and whether it holds the whole report or only its beginning.
 * Its title is the report's first line, so that it is redacted too.
 */
export function issueDraft(page: string, report: string, kind: string) {
  const title = (/^# (.*)/.exec(report)?.[1] ?? kindLabel(kind)).slice(0, LONGEST_TITLE);
  const labels = kind === 'feature' ? 'enhancement' : 'bug';
  const addressWith = (body: string) => `${page}?${new URLSearchParams({ title, body, labels })}`;
  const whole = addressWith(report);
  if (whole.length <= LONGEST_ADDRESS) return { address: whole, isWhole: true };
  // Some characters take up to twelve in an address, so the longest beginning that fits is searched for.
  let fitting = 0;
  let tooLong = report.length;
  while (tooLong - fitting > 1) {
    const middle = (fitting + tooLong) >> 1;
    if (addressWith(report.slice(0, middle) + CUT).length <= LONGEST_ADDRESS) fitting = middle;
    else tooLong = middle;
  }
  return { address: addressWith(report.slice(0, fitting) + CUT), isWhole: false };
}

/** The diagnostics of the app. */
export function appLines(info: VersionInfo, tab: string): string[] {
  return [
    `App version: ${known(info.appVersion)}`,
    `Package version: ${known(info.packageVersion)}`,
    `SDK mod version: ${known(info.sdkmodVersion)}`,
    `Resources version: ${known(info.resourcesVersion)}`,
    `Desktop runtime: ${known(info.runtimeVersion)}`,
    `Platform: ${known(info.platform)} ${info.osRelease ?? ''}`.trim(),
    `Packaged: ${yesNo(info.packaged)}`,
    `Current tab: ${known(tab)}`,
  ];
}

/** The diagnostics of the game. */
export function gameLines({ ok, players, queue, diagnostics = {} }: GameStatus): string[] {
  const waiting = wholeTextNumber(queue, Number.NaN);
  return [
    `Bridge online: ${yesNo(ok)}`,
    `Players loaded: ${listOf(players).length}`,
    `Bridge queue: ${Number.isNaN(waiting) ? 'unknown' : waiting}`,
    `QELT mod version (running): ${known(diagnostics.qelt_mod_version)}`,
    `Morvath available: ${yesNo(diagnostics.morvath_available)}`,
    `Overlay UI available: ${yesNo(diagnostics.overlay_ui_available)}`,
    `gamesdk: ${known(diagnostics.gamesdk_version)}`,
    `pygamesdk: ${known(diagnostics.pygamesdk_version)}`,
  ];
}
