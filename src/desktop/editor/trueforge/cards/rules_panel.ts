/** The rules of a root's compositions as the game data state them, to read at the end of its card. */

import { datum, make } from '../../../../shared/dom/elements';
import { entriesOf } from '../../gamedata/index';
import { normalizeDatatableName } from '../../gamedata/lookup/datatables';
import { isRecord, isText, listOf, member } from '../../gamedata/merge/tables';
import type { DepEntry, GameDataRecord, Raw, RootDefinition } from '../../gamedata/record';
import { dataFact } from '../facts';
import { capitalisedWords } from '../names/part_names';
import { fold, foldClasses } from '../roots/fold';
import { type SlotRule, slotRulesOf } from '../rules/slot_rule';
import { cellOf, resolveOneRefForDisplay, unquoted } from '../stats/references';
import { type GradeRules, gradeRulesOf, partCountText } from './base_compositions';

/**
 * Turns the composition data of one root into at most two folded sections: how many parts each
 * slot takes per grade, and which parts and attribute modifiers each composition brings.
 * rulesPanel gathers the data and decides which sections exist, while the block builders below it
 * turn the rules into elements. Both sections draw their slots through slotEntry, so a count reads
 * the same in either.
 */
const COUNTS_NOTE =
  'Part counts from base composition hierarchy. Parts without explicit counts default to Min: 1, Max: 1 (0 if no valid parts exist).';

/** The sections of the panel; none for a root without rules. */
export function rulesPanel(data: GameDataRecord, root: RootDefinition): HTMLElement[] {
  const grades = gradeRulesOf(data, root);
  // Compositions without selection rules are left out here, and a root without an inv_comp table
  // gives an empty list, which drops the whole second section.
  const ruled = (entriesOf(root).slots.get('inv_comp') ?? []).filter((entry) => entry.parttypeselectionrules);
  const counts = () =>
    section(`Component Part Counts (${displayNameOf(root)} - comp_01_common-comp_05_legendary)`, () => [
      make('p', { class: 'muted', text: COUNTS_NOTE }),
      ...grades.map(gradeBlock),
    ]);
  const selection = () =>
    section('Part Type Selection Rules & Attribute Modifiers', () =>
      ruled.map((entry) => compositionBlock(data, entry)),
    );
  return [...(grades.length ? [counts()] : []), ...(ruled.length ? [selection()] : [])];
}

function section(title: string, fill: () => Node[]): HTMLElement {
  // The content is handed over as a function, so fold decides when it is built.
  const { header, content } = fold(foldClasses('rules'), [title], fill);
  return make('div', { class: 'rules-section' }, header, content);
}

function displayNameOf({ itembasename, key }: RootDefinition): string {
  // Takes the text after the last comma, so 'a, b, Some Name' gives 'Some Name'. With no comma, or
  // only spaces after it, the whole base name is used.
  if (itembasename) return /,([^,]+)$/.exec(itembasename)?.[1]?.trim() || itembasename;
  const [first = '', ...others] = key.split('_');
  return [first.toUpperCase(), ...others.map(capitalisedWords)].join(' ');
}

/**
 * A title or line may be false, so that callers can write a condition in place of an optional
 * element.
 */
const block = (title: HTMLElement | false, ...lines: (HTMLElement | false)[]) =>
  make('div', { class: 'rules-block' }, title, ...lines);
const caption = (text: string) => make('p', { class: 'rules-caption', text });
const slotGrid = (slots: readonly HTMLElement[]) => make('div', { class: 'rules-slots' }, ...slots);

/**
 * A slot whose count has no text gets no count line, and one that takes at most 0 parts is muted.
 */
function slotEntry({ name, count }: SlotRule, ...lines: HTMLElement[]): HTMLElement {
  const text = partCountText(count);
  return make(
    'div',
    {},
    make('b', {}, datum(name)),
    text && make('p', { class: count.max === 0 ? 'muted' : '', text }),
    ...lines,
  );
}

function gradeBlock({ compKey, rules }: GradeRules): HTMLElement {
  // 'comp_05_legendary' yields '5_legendary' and so the title 'comp_05_legendary (5_legendary)'; a
  // key of another form stands alone.
  const grade = /comp_0(\d_\w+)/.exec(compKey)?.[1];
  // The map keeps the last rule of each name. The filter runs after that, so the last rule decides
  // even if it has no count text. Names are unique by then, so the comparison needs no case for
  // equal ones.
  const counted = [...new Map(rules.map((rule) => [rule.name, rule])).values()]
    .filter(({ count }) => partCountText(count))
    .sort((a, b) => (a.name < b.name ? -1 : 1));
  return block(
    make('b', {}, datum(grade ? `${compKey} (${grade})` : compKey)),
    caption('Part Count Rules:'),
    slotGrid(counted.map((rule) => slotEntry(rule))),
  );
}

function compositionBlock(data: GameDataRecord, composition: DepEntry): HTMLElement {
  // Copied first, because sort works in place and would reorder the list that slotRulesOf returns.
  const rules = [...(slotRulesOf(composition) ?? [])].sort((a, b) => a.name.localeCompare(b.name));
  const aspects = composition.aspects.filter(isRecord);
  const early = partsIgnoringStage(composition);
  return block(
    dataFact('Component:', composition.key, 'rules-title'),
    rules.length > 0 && caption('Part Selection Rules:'),
    slotGrid(rules.map((rule) => slotEntry(rule, ...partLines(rule, early)))),
    aspects.length > 0 && caption('Attribute Scaling Modifiers:'),
    ...aspects.map((aspect) => make('div', {}, ...aspectLines(data, aspect))),
  );
}

/** The parts that a composition lets drop before the stage of the game at which they usually do. */
function partsIgnoringStage({ parttypeselectionrules }: DepEntry): ReadonlySet<unknown> {
  // The flags of all pairs end up in one set per composition, so a part flagged under one slot is
  // marked under every slot of that composition that lists it.
  const parts = Object.values(parttypeselectionrules?.pairs ?? {}).flatMap((pair) =>
    listOf(member(member(pair, 'value'), 'parts')),
  );
  // Going through String accepts the flag both as a boolean and as the text 'true'.
  return new Set(
    parts
      .filter((part) => String(member(part, 'bignoremingamestage')) === 'true')
      .map((part) => member(part, 'part')),
  );
}

function partLines({ parts }: SlotRule, early: ReadonlySet<unknown>): HTMLElement[] {
  if (!parts.length) return [make('p', { class: 'muted', text: 'No parts specified' })];
  return [
    make('p', { text: `Available Parts (${parts.length}):` }),
    ...parts.map((key) =>
      make('p', { class: 'muted' }, datum(`• ${key}`), early.has(key) && ' ⚠ Ignore Min Stage'),
    ),
  ];
}

function aspectLines(data: GameDataRecord, aspect: Raw): (HTMLElement | false)[] {
  const value = member(aspect.attributeeffecttemplate, 'modifiervalue');
  // The modifier may name a table cell, an attribute, both or neither; each one found adds its own
  // lines.
  const [cell, ref] = [cellOf(value), member(value, 'attribute')];
  const params = unquoted(aspect.params, 'inv_params');
  // Only the displayed table name is normalised; the reference is resolved with the cell as the
  // data state it.
  const ofCell = cell && [
    dataFact('Data Table:', normalizeDatatableName(cell.datatable) || 'N/A'),
    dataFact('Row Name:', cell.rowname ?? ''),
    dataFact('Resolved:', resolveOneRefForDisplay({ kind: 'datatable', ...cell }, data)),
  ];
  const ofAttribute = isText(ref) && [
    dataFact('Attribute:', unquoted(ref, 'attribute')),
    dataFact('Resolved:', resolveOneRefForDisplay({ kind: 'attribute', ref }, data)),
  ];
  // The empty lists matter: spreading false or null into an array would throw.
  return [
    dataFact('Aspect:', unquoted(aspect.parent, 'inv_aspect')),
    dataFact('Data Asset:', unquoted(aspect.dataasset, 'Asset')),
    ...(ofCell || []),
    ...(ofAttribute || []),
    params.toLowerCase() !== 'none' && dataFact('Params:', params),
  ];
}
