/*
 * Turns a part into HTML lines: its firing figures in up to two rows, then a row of other changed
 * attributes, then the game's sentences. partStatLines collects the stats, drops empty rows and
 * has statRow and statOf build the rest. Sentences go through statTextLines, where richText turns
 * their tags into nodes. Nothing is kept between calls.
 */
import { make } from '../../../../shared/dom/elements';
import type { GameDataRecord, TableItem } from '../../gamedata/record';
import { getDamageTypeColor } from '../names/element_types';
import { collectAllAspectRefs, resolveAspectRefs } from './references';
import { richText } from './rich_text';
import { firingStats, otherStats, type Stat } from './stat_lines';
import { getUiStatDescriptionAndRedtext, statAspectsOf, type UiStatInfo } from './ui_stats';

const STATS_IN_FIRST_ROW = 6;

/** Everything that the game data say a part does, line by line. */
export function partStatLines(part: TableItem, data: GameDataRecord, isSimple: boolean): HTMLElement[] {
  const firing = firingStats(part, data, isSimple);
  const others = otherStats(resolveAspectRefs(collectAllAspectRefs(statAspectsOf(part)), data), isSimple);
  const rows = [firing.slice(0, STATS_IN_FIRST_ROW), firing.slice(STATS_IN_FIRST_ROW), others];
  return [
    ...rows.filter((stats) => stats.length).map(statRow),
    ...statTextLines(getUiStatDescriptionAndRedtext(part, data)),
  ];
}

function statRow(stats: readonly Stat[]): HTMLElement {
  // The first stat gets false in place of a separator, and make leaves that out.
  return make('div', { class: 'stat-line' }, ...stats.flatMap((stat, at) => [at > 0 && ' | ', statOf(stat)]));
}

function statOf({ label, values, after, kind }: Stat): HTMLElement {
  const shown = values.flatMap((text, at) => {
    const value = make('b', { class: kind && `stat-${kind}`, text, 'data-i18n-skip': true });
    // The colour depends on the name shown, so the class, which is the same for all elements,
    // can't carry it.
    if (kind === 'elements') value.style.color = getDamageTypeColor(text);
    return [at > 0 && ', ', value];
  });
  return make('span', {}, label, ...shown, after);
}

/** The lines for a part's description, its effects and its red text. */
export function statTextLines(info: UiStatInfo): HTMLElement[] {
  const lines = (label: string, texts: readonly string[], look = 'stat-text') =>
    texts.map((text) =>
      make(
        'div',
        { class: 'stat-line' },
        make('span', { text: label }),
        ' ',
        make('span', { class: look, 'data-i18n-skip': true }, richText(text)),
      ),
    );
  // Each distinct effect is shown, but just the first description and the first red text, even
  // when a part names several stats.
  return [
    ...lines('Description:', info.descriptionTexts.slice(0, 1)),
    ...lines('Effect:', info.primaryTexts),
    ...lines('Red text:', info.redtexts.slice(0, 1), 'stat-red-text'),
  ];
}
