/*
 * Builds a collapsible list that sets, for each slot diagnostic handed in, the parts its
 * definition allows against those it excludes. The entry function makes one block per slot, and
 * each block sends both of its key lists through the same shortening helper, so a long list is cut
 * while its full count still shows.
 */
import { datum, make } from '../../../../../shared/dom/elements';
import { fact } from '../../facts';
import type { SlotConstraintDiagnostic } from '../../rules/slot_options';
import { GREEN, ORANGE } from '../outcome';
import { marked } from './pieces';

const SOURCES: Readonly<Record<string, string>> = {
  current_comp: 'Current Comp',
  basecomposition: 'Basecomp',
  base_generic: 'Base Generic',
  unknown: 'Unknown',
};

const SHOWN_PARTS = 14;

/** A fold that tells for each restricted slot which parts the composition takes; null without such slots. */
export function constraintsFold(slots: readonly SlotConstraintDiagnostic[]) {
  if (!slots.length) return null;
  const summary = make('summary', { text: 'Definition Constraints (Allowed vs Excluded)' });
  return make('details', { class: 'constraints' }, summary, ...slots.map(constraintOf));
}

function constraintOf(slot: SlotConstraintDiagnostic): HTMLElement {
  const { slotName, source, inherited, allowedParts, allRootParts, excludedParts } = slot;
  // An empty source reads as Unknown through `||`, while a source that has no entry in the table
  // above is shown as it came.
  const origin = [
    ' (',
    SOURCES[source || 'unknown'] ?? source,
    inherited && make('span', { text: ', inherited' }),
    ') ',
  ];
  const share = `allowed ${allowedParts.length}/${allRootParts.length}`;
  return make(
    'div',
    {},
    make('p', {}, make('b', {}, datum(slotName)), ...origin, make('span', { class: 'muted', text: share })),
    fact('Allowed by definition:', partList(allowedParts, GREEN)),
    fact('Excluded by definition:', partList(excludedParts, ORANGE)),
  );
}

function partList(keys: readonly string[], color: string) {
  if (!keys.length) return 'None';
  // With 17 keys the first 14 are printed, followed by ` ... (+3 more)`; with 14 or fewer this is
  // zero or negative and no suffix is added.
  const hidden = keys.length - SHOWN_PARTS;
  return marked(color, datum(keys.slice(0, SHOWN_PARTS).join(', ')), hidden > 0 && ` ... (+${hidden} more)`);
}
