import { byId, datum, make, type Piece } from '../../../../shared/dom/elements';
import { gameData } from '../../gamedata/game_data';
import type { DepEntry, GameDataRecord, MultiplierBucket } from '../../gamedata/record';
import { strictBuilder } from '../instances';
import { renderBadgePills } from '../loot/badge_pills';
import { getInvCompBadges } from '../loot/badges';
import { rootNameOf } from '../names/root_names';
import { formatValidationTags } from '../rules/tags';
import { type BuildAccount, buildAccount, type PickedPart, type SlotRequirement } from './build_account';
import { type CombinedStat, MULTIPLIER_BUCKETS } from './build_multipliers';
import { pickedRoots } from './final_output';

const NOTHING_PICKED = 'No parts selected. Click on parts in root definitions to select them.';

/** Draws the account of each item that is being built, beside the parts. */
export function updateSelectedPartsOutput(): void {
  const data = gameData();
  const { selectedParts } = strictBuilder;
  const blocks = data
    ? pickedRoots(strictBuilder, data).map((root) =>
        rootBlock(data, buildAccount(data, root, selectedParts.get(root.key)!)),
      )
    : [];
  byId('selectedPartsOutput').replaceChildren(
    ...(selectedParts.size ? blocks : [make('p', { class: 'builder-empty', text: NOTHING_PICKED })]),
  );
}

const pills = (children: readonly Piece[]) => make('div', { class: 'account-pills' }, ...children);

const section = (title: string, content: readonly Piece[]) =>
  content.length > 0 && make('div', { class: 'account-section' }, make('h4', { text: title }), ...content);

const pillSection = (title: string, texts: readonly string[]) =>
  section(title, texts.length ? [pills(texts.map((text) => datum(text, 'account-pill')))] : []);

function rootBlock(data: GameDataRecord, account: BuildAccount): HTMLElement {
  const { root, tagPool, requirements, tagCounts, forced, tables, multipliers } = account;
  const name = rootNameOf(root);
  const number = Number.isFinite(root.serialIndex) ? ` #${root.serialIndex}` : '';
  return make(
    'div',
    { class: 'account', data: { rootKey: root.key } },
    make('h3', {}, datum(name), datum((name === root.key ? '' : root.key) + number, 'muted')),
    pillSection('Current Tag Pool:', tagPool),
    section('Slot requirements (live)', requirements.length ? requirementRows(requirements) : []),
    pillSection(
      'Selected Tag Counts:',
      tagCounts.map(({ tag, count }) => `${tag} x${count}`),
    ),
    section('⚠ Forced Parts (from comp rules):', forced.map(forcedRow)),
    ...tables.map(({ table, parts }) =>
      make(
        'div',
        { class: 'account-section' },
        make('h4', {}, datum(table)),
        ...parts.map((part) => partCard(data, part)),
      ),
    ),
    section('🔧 Build-Level Multipliers:', [...multipliers].flatMap(multiplierLines)),
  );
}

const stateOf = ({ count, min, max }: SlotRequirement) =>
  count < min ? 'warning' : count > max ? 'bad' : 'ok';

function requirementRows(requirements: readonly SlotRequirement[]): Piece[] {
  const required = requirements.filter(({ min }) => min > 0);
  const satisfied = required.filter((slot) => stateOf(slot) === 'ok').length;
  const summary = required.length
    ? make(
        'span',
        { class: satisfied === required.length ? 'ok' : 'warning' },
        'Required slots satisfied:',
        datum(` ${satisfied}/${required.length}`),
      )
    : make('span', { text: 'No required slots (min > 0) in part rules.' });
  const isOverfilled = requirements.some((slot) => stateOf(slot) === 'bad');
  const rows = requirements.map((requirement) => {
    const { slot, count, min, max } = requirement;
    const range = min === max ? min : `${min}–${max}`;
    return make(
      'li',
      { class: stateOf(requirement), title: slot },
      datum(slot),
      datum(`${count} / ${range}`),
    );
  });
  return [
    make(
      'p',
      {},
      summary,
      ' ',
      isOverfilled && make('span', { class: 'bad', text: '(some slots overfilled)' }),
    ),
    make('ul', { class: 'account-slots' }, ...rows),
  ];
}

const forcedRow = ({ slot, parts }: BuildAccount['forced'][number]) =>
  pills([
    datum(`${slot}:`, 'muted'),
    ...parts.map(({ key, isPicked }) =>
      isPicked ? datum(`${key} ✓`, 'account-pill ok') : datum(key, 'account-pill'),
    ),
  ]);

const TAG_LINES = [
  ['+', 'addtags', 'ok'],
  ['→', 'dependencytags', 'muted'],
  ['✗', 'exclusiontags', 'bad'],
] as const;

function partCard(data: GameDataRecord, { key, entry, serial }: PickedPart): HTMLElement {
  const card = make(
    'div',
    { class: 'account-part' },
    make('p', {}, datum(key), ' ', make('span', { class: 'muted', text: serial })),
  );
  if (!entry) return card;
  const badges =
    entry.depTableName.toLowerCase() === 'inv_comp' &&
    renderBadgePills(getInvCompBadges(data, entry, entry.rootKey));
  const tags = TAG_LINES.flatMap(([sign, list, kind]) => {
    const names = formatValidationTags(entry[list]);
    return names.length ? datum(`${sign} ${names.join(', ')}`, kind) : [];
  });
  card.append(...(badges ? [badges] : []), ...tags, ...multipliersOfPart(entry));
  return card;
}

function multipliersOfPart({ multiplierLinks = [], multipliers }: DepEntry): HTMLElement[] {
  const titled = (title: string, lines: readonly string[]) =>
    lines.length ? [make('strong', { text: title }), ...lines.map((line) => datum(line, 'muted'))] : [];
  const links = multiplierLinks.map(
    ({ structCandidate, statKey, rowname }, at) =>
      `${at + 1}. ${structCandidate ?? 'N/A'} | ${statKey ?? 'N/A'} | Row: ${rowname ?? 'N/A'}`,
  );
  const stats = MULTIPLIER_BUCKETS.flatMap((bucket) => {
    const keys = [...(multipliers?.[bucket]?.keys() ?? [])];
    return keys.length ? `${bucket}: ${keys.join(', ')}` : [];
  });
  return [...titled('Multiplier Links:', links), ...titled('Multipliers:', stats)];
}

const BUCKET_TITLES: Record<MultiplierBucket, string> = {
  Value: 'Value (Sum):',
  Scale: 'Scale (Product):',
  Add: 'Add (Sum):',
};

function multiplierLines([bucket, stats]: [
  MultiplierBucket,
  ReadonlyMap<string, CombinedStat>,
]): HTMLElement[] {
  return [
    make('strong', { text: BUCKET_TITLES[bucket] }),
    ...[...stats].map(([stat, { total, sources }]) =>
      make(
        'p',
        {},
        datum(`${stat}: ${total} `),
        make('span', { class: 'muted', text: `(${sources} source${sources > 1 ? 's' : ''})` }),
      ),
    ),
  ];
}
