import { callHost, type FailureReporting, wasSilent } from '../../../bridges/desktop_contract';
import { byId } from '../../../shared/dom/elements';
import { onPress } from '../../../shared/dom/press';
import { isUnknown } from '../../../shared/outcome';
import { say } from '../host_results';

const STATUS = 'failureReportingStatus';
const ON = 'Automatic reporting is on.';

const enabledBox = () => byId<HTMLInputElement>('failureReportingEnabled');
const dumpsBox = () => byId<HTMLInputElement>('failureReportingDumps');

/** The user has changed the boxes, and not saved them yet. */
let isChoosing = false;

/** Binds the user's choice of automatic failure reports. The host sends them, not the page. */
export function wireFailureReporting(): void {
  for (const box of [enabledBox(), dumpsBox()])
    box.addEventListener('change', () => {
      isChoosing = true;
      showChoice(readChoice());
    });
  onPress(byId('failureReportingSaveBtn'), saveFailureReportingChoice);
}

function readChoice(): FailureReporting {
  const enabled = enabledBox().checked;
  return { enabled, includeDumps: enabled && dumpsBox().checked };
}

function showChoice({ enabled, includeDumps }: FailureReporting): void {
  enabledBox().checked = enabled === true;
  dumpsBox().checked = includeDumps === true;
  dumpsBox().disabled = !enabled;
}

/** Shows the saved choice, unless the user was quicker. Answers false when the host was silent. */
export async function loadFailureReportingChoice(): Promise<boolean> {
  const choice = await callHost('failureReportingGet');
  if (isChoosing) return true;
  if (choice.ok) {
    showChoice(choice);
    say(STATUS, choice.enabled ? ON : 'Automatic reporting is off.', choice.enabled ? 'ok' : 'warning');
  } else if (choice.failure !== 'missing') {
    console.warn('[QELT] Reporting choice unavailable:', choice.message);
    say(STATUS, `Could not read your reporting choice, so reporting may be on: ${choice.message}`, 'bad');
  }
  return !wasSilent(choice);
}

async function saveFailureReportingChoice(): Promise<void> {
  const wanted = readChoice();
  isChoosing = false;
  const choice = await callHost('failureReportingSet', wanted);
  if (isUnknown(choice)) {
    // What the PC holds now is what counts.
    await loadFailureReportingChoice();
    const { enabled, includeDumps } = readChoice();
    if (enabled !== wanted.enabled || includeDumps !== wanted.includeDumps)
      say(STATUS, `Could not save reporting choice: ${choice.reason}`, 'bad');
    return;
  }
  if (!choice.ok) return say(STATUS, `Could not save reporting choice: ${choice.message}`, 'bad');
  showChoice(choice);
  say(STATUS, choice.enabled ? ON : 'Automatic reporting is off. Pending reports were removed.', 'ok');
}
