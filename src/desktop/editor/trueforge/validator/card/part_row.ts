/** One part of a checked line: what its token stands for, and how it fared. */

import { datum, make, type Piece } from '../../../../../shared/dom/elements';
import { partNumber } from '../../../gamedata/index';
import { isReleaseNewPart } from '../../../gamedata/lookup/new_parts';
import type { DepEntry, GameDataRecord } from '../../../gamedata/record';
import { fact } from '../../facts';
import { renderBadgePills } from '../../loot/badge_pills';
import { getInvCompBadges } from '../../loot/badges';
import { getPartDebugDisplayDescription } from '../../names/debug_names';
import { getElementalDamageTypesForValidationPart } from '../../names/element_types';
import { formatValidationTags } from '../../rules/tags';
import { richText } from '../../stats/rich_text';
import { statTextLines } from '../../stats/stat_view';
import { getPassivePointsTooltipFormatText, getUiStatDescriptionAndRedtext } from '../../stats/ui_stats';
import { formatPartTokenForSerial } from '../../text/rebuilt_line';
import { GREEN, ORANGE, PURPLE, RED } from '../outcome';
import type { ValidatedPart } from '../validated_part';
import { getDisplayNameFromPartKey } from './card_model';
import { elementsFact, findingsIn, marked, toned } from './pieces';

/**
 * What a caller may add to a row. The position and the action are placed in both kinds of row,
 * while the warning appears only in a judged row whose part was found.
 */
interface RowOptions {
  /** Its place as the row names it, when that is not its running number. */
  readonly position?: string;
  /** Stands before the part's own issue. */
  readonly warning?: Piece;
  /** Stands at the end of the head line. */
  readonly action?: Piece;
}

/** A part with its verdict. */
export function validationRow(data: GameDataRecord, part: ValidatedPart, options: RowOptions): HTMLElement {
  const { foundPart, orderIssue, isValid, validationIssue } = part;
  // An order issue is tested first, so a part that is valid but stands in the wrong place is shown
  // in orange with a warning sign, not in green.
  const [color, mark] = orderIssue ? [ORANGE, '⚠ '] : isValid ? [GREEN, '✓ '] : [RED, '✗ '];
  // The lines further down read the part's entry in the game data, so a part without one has to
  // leave here with nothing but its serial.
  if (!foundPart) {
    const missing = marked(RED, `Serial ${part.serial} not found in loaded data`);
    return row(part, color, mark, options, fact('Not Found:', missing));
  }
  const debug = getPartDebugDisplayDescription(foundPart);
  return row(
    part,
    color,
    mark,
    options,
    facts(
      keyFact(part),
      fact('Type:', datum(part.partType)),
      fact('Found In:', datum(part.foundInRoot ?? 'N/A')),
      debug && fact('Debug:', datum(debug)),
      elementsFact('Damage:', getElementalDamageTypesForValidationPart(part)),
    ),
    part.partType === 'inv_comp' &&
      renderBadgePills(getInvCompBadges(data, foundPart, part.foundInRoot ?? '')),
    facts(...tagFacts(foundPart)),
    ...gameTexts(data, part),
    orderIssue && fact('Order Issue:', marked(ORANGE, 'Part order mismatch (highlighted in orange)')),
    options.warning,
    validationIssue && fact('Validation Issue:', marked(RED, ...findingsIn(validationIssue))),
  );
}

/** A part of a modded item, which is only told and not judged. */
export function translationRow(data: GameDataRecord, part: ValidatedPart, options: RowOptions): HTMLElement {
  // Colours tell origin here, not success: purple for a part of the item's own root, orange for
  // one from elsewhere, red for a token that was not found. No mark is passed, so the head line
  // carries no tick or cross.
  const { found, rootMatches, rootSerial, partKey } = part;
  if (!found) {
    // Compared with null and not tested for truth, so that a root numbered 0 would still be named.
    const tried = rootSerial !== null && ` (tried root ${rootSerial})`;
    const unknown = marked(RED, make('span', { text: 'not in Ravor for this item root' }), tried);
    return row(part, RED, '', options, fact('Unknown token:', unknown));
  }
  // Taken from the last word of the key, so `part_fire` gives "Fire". A key without any word gives
  // an empty string, and the name fact is then left out.
  const name = getDisplayNameFromPartKey(partKey);
  // Worded for a part of another root and shown only when rootMatches is false. The number of the
  // root is named when it is known.
  const origin =
    rootSerial === null
      ? 'Cross-root part (expected for modded)'
      : `Cross-root — from inventory root ${rootSerial} (expected for modded; fails vuzed balance on this item)`;
  return row(
    part,
    rootMatches ? PURPLE : ORANGE,
    '',
    options,
    !rootMatches && marked(ORANGE, origin),
    facts(keyFact(part), name && fact('Name:', datum(name))),
    ...gameTexts(data, part),
  );
}

/**
 * The null check comes first because the lookup reads the root and the number from the found
 * entry; a part that was not found is never called new.
 */
const isNew = ({ foundPart, partKey }: ValidatedPart) =>
  foundPart !== null && isReleaseNewPart(foundPart.rootSerialIndex, partNumber(foundPart), partKey ?? '');

/**
 * Common frame of both kinds of row: a head line, the given lines below it, and the action beside
 * them. The colour is set on the outer element, from which the marked head takes its own, while
 * pieces marked separately keep theirs.
 */
function row(part: ValidatedPart, color: string, mark: string, options: RowOptions, ...lines: Piece[]) {
  const { position = part.index, action } = options;
  // An empty displaySerial also falls back to the formatted token, because of `||`, so the head
  // does not end up blank.
  const label = datum(part.displaySerial || formatPartTokenForSerial(part));
  const head = make(
    'b',
    { class: 'marked' },
    mark,
    make('span', { text: `Part ${position}: ` }),
    isNew(part) && marked(ORANGE, 'NEW! '),
    label,
  );
  return toned(make('div', { class: 'part-row' }, make('div', {}, head, ...lines), action), color);
}

const facts = (...pieces: Piece[]) => make('div', { class: 'facts-inline' }, ...pieces);

const keyFact = ({ partKey }: ValidatedPart) => fact('Part Key:', datum(partKey ?? 'N/A'));

/**
 * Each entry holds the label, the list to read from the part, the symbol and the colour. `as
 * const` keeps the list names literal, which lets them index the part's entry with type checking.
 */
const TAG_LINES = [
  ['Addtags:', 'addtags', '+', GREEN],
  ['Basetags:', 'basetags', '◆', 'var(--accent)'],
  ['Dependencytags:', 'dependencytags', '→', ORANGE],
  ['Exclusiontags:', 'exclusiontags', '✗', RED],
] as const;

function tagFacts(entry: DepEntry): HTMLElement[] {
  return TAG_LINES.map(([label, list, symbol, color]) => {
    // The tags are joined before the symbol is added, so it stands once: two tags a and b under
    // Addtags read `+ a, b`. An empty list still gets its line, with None.
    const tags = formatValidationTags(entry[list]).join(', ');
    return fact(
      label,
      tags ? marked(color, datum(`${symbol} ${tags}`)) : make('span', { class: 'muted', text: 'None' }),
    );
  });
}

/** What the game itself writes about a part. */
function gameTexts(data: GameDataRecord, part: ValidatedPart): Piece[] {
  // The skill text is asked for with the whole part, but the stat lines need the entry in the game
  // data and are skipped when foundPart is null.
  const skill = getPassivePointsTooltipFormatText(part, data);
  return [
    skill && fact('Format text:', make('span', { 'data-i18n-skip': true }, richText(skill))),
    ...(part.foundPart ? statTextLines(getUiStatDescriptionAndRedtext(part.foundPart, data)) : []),
  ];
}
