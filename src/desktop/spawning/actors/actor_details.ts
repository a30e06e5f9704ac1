import { textOf } from '../../../shared/text';
import { type Actor, bossTag } from './actor_index';

/** What a value is: the catalogue's own text, an identifier, or the page's words. */
type Kind = 'data' | 'code' | 'words';

/** One fact about an actor. */
interface Detail {
  label: string;
  value: string;
  kind: Kind;
}

type Row = [label: string, value: unknown, kind?: Kind];

function written(value: unknown): string {
  if (Array.isArray(value)) return value.map(textOf).filter(Boolean).join(', ');
  if (typeof value !== 'object' || value === null) return textOf(value);
  return Object.entries(value)
    .filter(([, member]) => textOf(member))
    .map(([name, member]) => `${name}: ${member}`)
    .join(' | ');
}

const whenSet = (...rows: Row[]) => rows.filter(([, value]) => value && written(value));

function lootRows(actor: Actor): Row[] {
  const { metadata: about, displayName } = actor;
  const boss = [
    about.is_boss && 'Boss',
    about.is_true_boss && 'True boss',
    about.true_boss_actor && `True-boss actor: ${about.true_boss_actor}`,
  ];
  return whenSet(
    ['Loot reference name', about.reference_display_name !== displayName && about.reference_display_name],
    ['Display key', about.display_key, 'code'],
    ['Boss metadata', bossTag(actor) && boss.filter(Boolean).join(' | '), 'words'],
    ['Parent actor', about.parent_actor, 'code'],
    ['Balance row', about.balance_row, 'code'],
    ['Dedicated drop', about.dedicated_drop],
    ['Item pool lists', about.itempool_lists, 'code'],
    ['AI path', about.ai_path, 'code'],
    ['AI category', about.ai_category],
    ['Reference source file', about.source_file, 'code'],
  );
}

function objectRows({ spawn }: Actor): Row[] {
  if (!Object.keys(spawn).length) return [];
  return [
    ['IO spawn label', spawn.label],
    ['IO source category', spawn.source_category],
    ['IO browser category', spawn.browser_category],
    ['IO catalog command', spawn.command, 'code'],
    ['IO catalog source', spawn.source],
  ];
}

/** What the catalogue and the user's favourites say about an actor. */
export function actorDetails(actor: Actor, catalog: { known: boolean; source: unknown }): Detail[] {
  const { key, displayName, primaryCategory, categories, reference, favorite } = actor;
  const others = categories.filter((name) => name !== primaryCategory);
  const rows: Row[] = [
    ['Display name', displayName || key],
    ['Actor key', key, 'code'],
    ['Primary category', primaryCategory],
    ['Alternate categories', written(others) || 'None in local catalog.', others.length ? 'data' : 'words'],
    ['Display source', displayName ? 'Mapped display name' : 'Generated from actor key fallback', 'words'],
    [
      'Runtime identifier',
      catalog.known ? 'Actor key used for TLH_spawnai' : 'Not present in local All catalog.',
      'words',
    ],
    ['Catalog source', catalog.source],
    ...lootRows(actor),
    ...objectRows(actor),
    ...whenSet(['Reference favorite label', reference]),
    ['My Favorites', favorite ? `Saved as ${favorite.label || key}` : 'Not saved in My Favorites.', 'words'],
    ...whenSet(['My note', favorite?.note]),
  ];
  return rows.map(([label, value, kind = 'data']) =>
    written(value)
      ? { label, value: written(value), kind }
      : { label, value: 'Not available in catalog.', kind: 'words' },
  );
}
