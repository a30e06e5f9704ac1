import { datum, make } from '../../../../../shared/dom/elements';
import { errorText } from '../../../../../shared/text';
import type { GameDataRecord } from '../../../gamedata/record';
import { fact } from '../../facts';
import { rootNameOf } from '../../names/root_names';
import { itemElementsOf } from '../card/card_model';
import { constraintsFold } from '../card/constraints';
import { validationRow } from '../card/part_row';
import { bullets, callout, elementsFact, marked, scrollBox, toned } from '../card/pieces';
import { headFacts, nameFact } from '../card/summary';
import { GREEN, ORANGE, RED } from '../outcome';
import { runFallbackChecks } from './fallback_checks';
import { type FallbackLine, type LegacyValidatedPart, readFallbackLine } from './fallback_parts';

const VERDICTS = {
  vuzed: [GREEN, '✓ VUZED - Decoded Serial', 'Status: This item appears to be VUZED - all parts are valid'],
  modded: [
    RED,
    '✗ MODDED - Decoded Serial',
    'Status: This item appears to be MODDED - contains invalid part combinations',
  ],
} as const;

/** What the fallback check makes of a line; a box with the reason when that fails too. */
export function fallbackCard(data: GameDataRecord, line: string): HTMLElement {
  try {
    return cardOf(data, readFallbackLine(data, line));
  } catch (error) {
    return callout(
      RED,
      '✗ Decode Error',
      make('p', { class: 'warning dialog-message', text: errorText(error) }),
    );
  }
}

function cardOf(data: GameDataRecord, line: FallbackLine): HTMLElement {
  const { head, root, parts, errors } = line;
  const { isVuzed, validationIssues, slotConstraintDiagnostics } = runFallbackChecks(data, line);
  const [color, title, status] = VERDICTS[isVuzed ? 'vuzed' : 'modded'];
  const rootSerial = root?.serialIndex || head.rootSerial;
  const card = make(
    'div',
    { class: 'result-card' },
    make('h3', { class: 'marked', text: title }),
    make(
      'div',
      { class: 'facts' },
      rootSerial ? fact('Decoded Serial:', make('code', { text: String(rootSerial) })) : null,
      ...headFacts({ ...head, rootSerial, ...(root && { rootKey: root.key, rootName: rootNameOf(root) }) }),
      fact('Parts:', datum(parts.length)),
      nameFact(parts),
      elementsFact('Elements:', itemElementsOf(parts)),
    ),
    marked(color, status),
    make('h4', { text: 'Part Validation:' }),
    scrollBox('Part Validation:', ...parts.map((part) => rowOf(data, part))),
    constraintsFold(slotConstraintDiagnostics),
    errors.length > 0 && callout(RED, 'Errors:', bullets(errors)),
    validationIssues.length > 0 && callout(RED, 'Validation Issues:', bullets(validationIssues)),
    !isVuzed &&
      !errors.length &&
      parts.every(({ isValid }) => isValid) &&
      callout(
        ORANGE,
        'Debug Info:',
        make('p', { text: 'All parts found and validated, but item marked as MODDED.' }),
        make('p', { text: 'This may indicate a missing component or validation logic issue.' }),
      ),
  );
  return toned(card, color);
}

function rowOf(data: GameDataRecord, part: LegacyValidatedPart): HTMLElement {
  return validationRow(data, part, {
    position: part.position,
    warning: !part.rootMatches && marked(ORANGE, 'Warning: Root serial mismatch'),
  });
}
