import { all, byId, fieldText } from '../../../../../shared/dom/elements';
import { onPress } from '../../../../../shared/dom/press';
import { showSaveStatus } from '../../../shell/status_line';
import { showStateFlags } from '../../inventory/cards/card_pieces';
import { stateFlagLabel } from '../../text/state_flags';
import {
  type MassOutcome,
  type MassTarget,
  massChangeLevel,
  massChangeStateFlags,
  massEditParts,
} from './mass_edit';
import type { PartTool } from './wording';

/** The rows of mass edit tools on one tab. */
export interface ToolRows {
  readonly target: MassTarget;
  /** Begins the id of each of their elements. */
  readonly prefix: string;
  /** The tab's own status line, for all but the quick removals. */
  readonly statusId: string;
  /** Whether that line lies far from the tools, so that the line below them must repeat it. */
  readonly isStatusFar: boolean;
  /** Hears of a tool that changed items, with the words for its work. */
  changed?(working: string, outcome: MassOutcome): void;
}

/** Says how a tool fares, in the place of what was said about the tool before it. */
export function showOutcome(rows: ToolRows, { message, count, hint }: MassOutcome, isQuick = false): void {
  const isGood = count > 0 || message.startsWith('⏳');
  const show = (id: string, isOwn: boolean) =>
    showSaveStatus(id, isOwn ? message : '', isGood, isOwn ? hint : '');
  show(`${rows.prefix}quick-remove-status`, isQuick || rows.isStatusFar);
  show(rows.statusId, !isQuick);
}

/** Binds the tools that the backpack and the bank both have. */
export function wireToolRows(rows: ToolRows): void {
  const { target, prefix } = rows;
  const own = <T extends HTMLElement>(name: string) => byId<T>(prefix + name);
  const entryOf = (name: string) => fieldText(prefix + name);
  const finish = (working: string, outcome: MassOutcome, isQuick = false) => {
    showOutcome(rows, outcome, isQuick);
    if (outcome.count) rows.changed?.(working, outcome);
  };
  const editParts = async (tool: PartTool, entry: string, isQuick = false) => {
    const tell = (message: string) => showOutcome(rows, { message, count: 0 }, isQuick);
    const outcome = await massEditParts(target, tool, entry, tell);
    finish(`Updating ${outcome.count} items...`, outcome, isQuick);
  };

  onPress(own('mass-level-btn'), () => {
    const entry = entryOf('mass-level-input');
    finish(`Updating all item serials to level ${entry}...`, massChangeLevel(target, entry));
  });
  const flags = own<HTMLSelectElement>('mass-state-flag-select');
  showStateFlags(flags, '');
  onPress(own('mass-state-flag-btn'), () => {
    const label = stateFlagLabel(flags.value);
    finish(
      `Updating all item state flags to "${label}"...`,
      massChangeStateFlags(target, flags.value, label),
    );
  });
  onPress(own('mass-part-btn'), () => editParts('remove', entryOf('mass-part-input')));
  onPress(own('mass-part-add-btn'), () => editParts('add', entryOf('mass-part-add-input')));
  for (const button of all('button', own('quick-remove-buttons'))) {
    onPress(button, () => {
      const code = button.dataset.partCode;
      if (code) own<HTMLInputElement>('mass-part-input').value = code;
      return editParts(code ? 'remove' : 'rainbow', code ?? '', true);
    });
  }
}
