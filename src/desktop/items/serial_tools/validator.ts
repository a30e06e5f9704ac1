/*
 * Sends the text of the basic or the bulk input to the host and shows the verdict in an output and
 * a status line that both checks share. Because they share them, starting either check or clearing
 * makes any answer still under way outdated. A host that finds fault with the serials counts as
 * having answered; a call that brought no verdict is shown as a failure.
 */
import { callHost } from '../../../bridges/desktop_contract';
import { byId } from '../../../shared/dom/elements';
import { type LineKind, setLine } from '../../../shared/dom/status_text';
import { appendActivity } from '../../shell/activity';
import { getValue, setTextValue } from '../../shell/form';

/** The two checks. Each has a host method, an input and a button named after it. */
const CHECKS = [
  {
    method: 'validatorBasic',
    running: 'Running basic validation locally...',
    done: 'Basic validation complete.',
    logged: 'Validator basic',
  },
  {
    method: 'validatorBulk',
    running: 'Running bulk validation locally...',
    done: 'Bulk validation complete.',
    logged: 'Validator bulk',
  },
] as const;

/** Counts checks and clearings: a verdict must not stand under other serials than its own. */
let lastRun = 0;

function show(result: unknown, status: string, kind: LineKind): void {
  setTextValue(byId<HTMLTextAreaElement>('validatorOutput'), result);
  setLine(byId('validatorStatus'), status, kind);
}

/**
 * The method's name also leads to its input: `validatorBulk` reads `validatorBulkInput`.
 */
async function validate({ method, running, done, logged }: (typeof CHECKS)[number]): Promise<void> {
  const run = ++lastRun;
  setLine(byId('validatorStatus'), running, 'warning');
  const answer = await callHost(method, getValue(`${method}Input`));
  // An outdated answer is neither shown nor logged.
  if (run !== lastRun) return;
  const said = answer.summary || answer.message;
  // A refusal is a verdict as long as it says something. Any other failure, or a refusal without
  // summary, message and output, counts as unanswered.
  const unanswered = !answer.ok && (answer.failure !== 'refused' || !(said || answer.output));
  // A verdict with neither output nor message is handed over as the whole answer, so that its
  // fields can still be seen.
  if (unanswered) show('', said || 'Validation failed.', 'bad');
  else show(answer.output || answer.message || answer, said || done, answer.ok ? 'ok' : 'warning');
  appendActivity(`${logged}: ${said || (unanswered ? 'failed' : 'complete')}`);
}

function clearValidator(): void {
  // Counts as a run, so that a check still under way can't fill the cleared output.
  lastRun++;
  for (const { method } of CHECKS) setTextValue(byId<HTMLTextAreaElement>(`${method}Input`), '');
  show('', 'Idle', 'warning');
  appendActivity('Cleared Validator.');
}

/** Binds the validator. */
export function wireSerialValidator(): void {
  for (const check of CHECKS) byId(`${check.method}Btn`).addEventListener('click', () => validate(check));
  byId('validatorClearBtn').addEventListener('click', clearValidator);
}
