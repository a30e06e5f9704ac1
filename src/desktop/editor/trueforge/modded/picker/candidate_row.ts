import { make } from '../../../../../shared/dom/elements';
import type { GameDataRecord, RootDefinition } from '../../../gamedata/record';
import { skillIcon } from '../../cards/passive_head';
import { richText } from '../../stats/rich_text';
import { formatDeserializedPartToken } from '../../text/part_tokens';
import type { Candidate } from '../catalogue/candidate';

const span = (className: string, text: string) => make('span', { class: className, text });
const richSpan = (className: string, text: string) => make('span', { class: className }, richText(text));

/** Token, name, origin and note of a part. A list of all roots' parts names root and key of each. */
export function candidateLine(
  data: GameDataRecord,
  root: RootDefinition,
  { entry, name, note, rarity }: Candidate,
  isOfAllRoots: boolean,
): HTMLElement {
  const isPearl = rarity === 'pearlescent';
  const foreignRoot = entry.rootKey === root.key ? '' : entry.rootKey;
  const origin = isOfAllRoots ? entry.rootKey + (name === entry.key ? '' : ` · ${entry.key}`) : foreignRoot;
  return make(
    'div',
    { class: `mi-cand-line1${isPearl ? ' mi-cand-line1--pearlescent-inv-comp' : ''}` },
    span('mi-cand-token', formatDeserializedPartToken(data, root, entry)),
    ' ',
    richSpan(`mi-cand-name${rarity && !isPearl ? ` mi-rarity-${rarity}` : ''}`, name),
    origin && span('mi-cand-sep', ' — '),
    origin && span('mi-cand-cross-meta', origin),
    note && span('mi-cand-sep', origin ? ' · ' : ' — '),
    note && richSpan('mi-cand-debug', note),
  );
}

/** A row of a list to choose from: that line, and for a passive its skill's icon and text. */
export function candidateRow({ iconUrl, description }: Candidate, line: HTMLElement): HTMLElement {
  return make(
    'div',
    { class: 'mi-cand-row', role: 'option', 'aria-selected': 'false', 'data-i18n-skip': true },
    iconUrl && skillIcon(iconUrl),
    line,
    description && richSpan('mi-cand-passive-blurb', description),
  );
}
