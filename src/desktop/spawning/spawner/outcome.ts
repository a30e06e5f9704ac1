/*
 * Judges what a spawner command achieved and words it for the user. The reply gives a first
 * finding, flags in its data may add others, and the log may add a last one; the last finding sets
 * kind and status, while the details of all are kept. For the log, the excerpt that belongs to the
 * command is cut out first and then held against the ordered rules. The text functions at the end
 * turn the analysis, the reply and the log into what the result box shows.
 */
import type { ActionId, ActionReply, Payload } from '../../../bridges/game_contract';
import type { LineKind } from '../../../shared/dom/status_text';
import { listOf } from '../../../shared/loose_data';
import { pretty, textOf } from '../../../shared/text';
import { outcomeOf, resultMessage, unwrapActionData } from '../../shell/replies';

/** The end of the log into which the game's spawning mod, Thornlatch, reports. */
export interface LogTail {
  ok: boolean;
  message?: string;
  path?: string;
  text?: string;
  /**
   * Preferred over text when the log is judged, even if empty; formatDevSpawnerLogTail shows text.
   */
  lines?: string[];
}

/** What came of a command, judged by its reply and the log. */
interface Analysis {
  kind: LineKind;
  status: string;
  details: string[];
}

/** The commands that place something into the world. */
export const SPAWNS: readonly ActionId[] = [
  'dev_spawner_spawn',
  'dev_spawner_spawnai',
  'dev_spawner_lostloot',
  'dev_spawner_barrel_logo',
];
/**
 * A command in neither list matches no log rule and is judged by its reply alone.
 */
const LOOKUPS: readonly ActionId[] = [
  'dev_spawner_targets',
  'dev_spawner_probeai',
  'dev_spawner_cache',
  'dev_spawner_spawnerdiag',
];

/** How many of the last lines count when the command's own line is not found. */
const FOCUS_LINES = 60;
const SHOWN_WARNINGS = 4;

/**
 * Serves two rules: after a spawn it means failure, after a lookup just an empty scan.
 */
const NO_LIVE_SOURCE =
  /no live (template|actor-def source) found|did not return an actor|source_counts=\(0,\s*0,\s*0/i;
const NO_SPAWN = /did not report any newly spawned actors|spawned 0 actor|spawned_delta\s*=\s*0/i;
/**
 * The lookbehind keeps 10 matches from being read as 0 matches.
 */
const ZERO_TARGETS = /returned\s+0\/0|(?<!\d)0\s+(matches|result)|no matching actor/i;
const SPAWN_COMPLETE = /TLH_spawnai complete|spawned\s+[1-9]\d*\s+actor/i;

const QUEUED: Analysis = {
  kind: 'warning',
  status: 'Command is still queued; wait in-game or unpause, then refresh the SDK log.',
  details: [
    'The bridge did not process this action before the app timeout. It may still run later, so avoid repeatedly clicking the same dangerous action.',
  ],
};

const UNVERIFIED: Analysis = {
  kind: 'warning',
  status: 'TLH accepted the spawn, but immediate verification is unknown.',
  details: [
    'Thornlatch reported no alive actor during the first poll, but some spawns can finish shortly after the bridge response.',
    'Confirm visually in game, then use the SDK log tail only as supporting evidence.',
  ],
};

/** What the log may say. The first rule that applies decides. */
const LOG_RULES: readonly (Analysis & { actions: readonly ActionId[]; signs: RegExp[] })[] = [
  {
    actions: SPAWNS,
    signs: [NO_SPAWN, NO_LIVE_SOURCE],
    kind: 'bad',
    status: 'TLH received the command, but no actor spawned.',
    details: [
      'Thornlatch could not resolve a live template/source for that actor in the current area or cache.',
      'Try List Targets, move near the object, enable Include Non-Generated, run Cache/Probe, or test the same name in SDK Debug Menu.',
    ],
  },
  {
    actions: LOOKUPS,
    signs: [NO_LIVE_SOURCE, ZERO_TARGETS],
    kind: 'warning',
    status: 'TLH ran the lookup, but found no matching live source.',
    details: [
      'This is a normal 0-result scan, not a bridge failure. Try another preset/category, move near the object, or scan again after the area fully loads.',
    ],
  },
  {
    actions: SPAWNS,
    signs: [SPAWN_COMPLETE],
    kind: 'ok',
    status: 'TLH reported a spawned actor.',
    details: ['Thornlatch reported a spawn in the SDK log.'],
  },
];

/** The log from the command's own line on. */
function focusedLog({ lines, text = '' }: LogTail, command: string): string {
  const log = Array.isArray(lines) ? lines : text.split(/\r?\n/).filter(Boolean);
  // Two words tell the command's line from its report: for TLH_spawnai Char_A 1, the line must
  // hold both TLH_spawnai and Char_A, and a report such as TLH_spawnai complete: spawned 1
  // actor(s). lacks the second.
  const words = command.split(/\s+/, 2);
  // The last match is taken, since the same command may have run before. Without the check for an
  // empty command, the empty word would match each line, and the last line would pass for the
  // command's own.
  const own = command ? log.findLastIndex((line) => words.every((word) => String(line).includes(word))) : -1;
  return log.slice(own < 0 ? -FOCUS_LINES : own).join('\n');
}

/** The log also tells of earlier commands: it says nothing of one that has not run, and makes no refusal a success. */
function logVerdicts(action: ActionId, reply: ActionReply, tail: LogTail): Analysis[] {
  const { command, verification_status } = unwrapActionData(reply);
  const outcome = outcomeOf(reply);
  // A refusal counts as run if the reply names a command. An unanswered command is neither ok nor
  // bad, so whatever the log says is left aside.
  const ran = outcome === 'ok' || (outcome === 'bad' && textOf(command) !== '');
  // An unverified spawn may still finish, so an early report of no actors must not turn its
  // warning into a failure.
  if (!ran || (verification_status === 'queued_unverified' && SPAWNS.includes(action))) return [];
  const log = focusedLog(tail, textOf(command));
  // Order matters: TLH_spawnai complete: spawned 0 actor(s). fits both the failure rule and the
  // success rule, and the failure stands first. A tail without lines or text fits no rule, which
  // leaves the reply's verdict standing.
  const rule = LOG_RULES.find(
    ({ actions, signs }) => actions.includes(action) && signs.some((sign) => sign.test(log)),
  );
  return rule && (rule.kind !== 'ok' || outcome === 'ok') ? [rule] : [];
}

/** Judges a command. Its reply says little about whether an actor came into being; the log says more. */
export function analyzeDevSpawnerOutcome(action: ActionId, reply: ActionReply, tail: LogTail): Analysis {
  const { queued, verification_status, command } = unwrapActionData(reply);
  const findings: Analysis[] = [
    { kind: outcomeOf(reply), status: resultMessage(reply), details: [] },
    ...(queued ? [QUEUED] : []),
    ...(verification_status === 'queued_unverified' ? [UNVERIFIED] : []),
    ...logVerdicts(action, reply, tail),
  ];
  // The reply's own finding is always there, so the list is never empty. With an ok reply and
  // Spawned 0 actors. in the log, the rule's bad comes last and wins.
  const { kind, status } = findings.at(-1)!;
  const details = findings.flatMap((finding) => finding.details);
  return { kind, status, details: command ? [...details, `Command: ${command}`] : details };
}

function verification({ data = {} }: ActionReply): string[] {
  if (!['resolved', 'spawned_count', 'alive_count'].some((name) => name in data)) return [];
  const told = (value: unknown) => textOf(value) || 'unknown';
  const warnings = listOf(data.warnings).slice(0, SHOWN_WARNINGS);
  // Accepted reads yes unless the reply says false outright; a missing field counts as yes.
  return [
    'Spawn verification:',
    `- accepted: ${data.accepted === false ? 'no' : 'yes'}`,
    `- verification: ${told(data.verification_status)}`,
    `- actor definition resolved: ${told(data.resolved)}`,
    `- spawned count: ${told(data.spawned_count)}`,
    `- alive count: ${told(data.alive_count)}`,
    ...(warnings.length ? ['- warnings:', ...warnings.map((warning) => `  ${warning}`)] : []),
  ];
}

const SCAN_ADVICE = [
  'Target scans report detailed counts in gamesdk.log.',
  'If the scan finds 0 results, try another category result, move closer to the object, enable Include Non-Generated, or run Cache Status/Targets after the area fully loads.',
];

/** The whole account of a command, for the result box. */
export function devSpawnerResultText(
  action: ActionId,
  payload: Payload,
  reply: ActionReply,
  { details }: Analysis,
): string {
  // Each entry is a paragraph as a list of lines. Empty ones are dropped before joining, so they
  // leave no gap.
  return [
    ['Request sent to the host:', pretty({ action, payload })],
    details.length ? ['Dev Spawner diagnosis:', ...details.map((detail) => `- ${detail}`)] : [],
    ['Bridge response:', pretty(reply)],
    reply.data?.command ? [`Command sent: ${reply.data.command}`] : [],
    action === 'dev_spawner_spawnai' ? verification(reply) : [],
    action === 'dev_spawner_targets' ? SCAN_ADVICE : [],
  ]
    .filter((paragraph) => paragraph.length)
    .map((paragraph) => paragraph.join('\n'))
    .join('\n\n');
}

/** The log's end, or why there is none. */
export function formatDevSpawnerLogTail(tail: LogTail): string {
  if (!tail.ok) return `SDK log tail unavailable: ${tail.message || pretty(tail)}`;
  const heading = tail.path ? `Recent SDK log lines from ${tail.path}` : 'Recent SDK log lines';
  return `${heading}\n${tail.text || 'No recent QELT/Thornlatch log lines found.'}`;
}
