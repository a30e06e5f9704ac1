import { fieldsOf, listOf } from '../../../shared/loose_data';
import { oneLine } from '../../../shared/text';
import type { Actor } from './actor_index';

/** What a row calls an actor, and what it adds in small print. */
export interface LabelInfo {
  primary: string;
  secondary: string;
}

const SHORTEST_TOKEN = 3;
const SEARCHED_METADATA = [
  'reference_display_name',
  'display_key',
  'true_boss_actor',
  'parent_actor',
  'balance_row',
  'dedicated_drop',
  'ai_path',
  'ai_category',
  'source_file',
];
const SEARCHED_SPAWN = ['label', 'source_category', 'browser_category', 'command', 'source'];

/** A text as searches compare it: lower case, with one blank for whatever is no letter or digit. */
export const devNormalizeSearch = (text: string) =>
  text
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();

/** "Target Dummy" for "Char_TargetDummy". */
export function devActorDerivedLabel(key: string): string {
  const words = key
    .replace(/^(TESTChar|Char|AI|IO|BPChar|BPActor|BP|InteractiveObject|NPC)_?/i, '')
    .replaceAll('_', ' ')
    .replace(/([a-z0-9])([A-Z])/g, '$1 $2');
  return oneLine(words) || key.trim();
}

function devMetadataSearchText({ metadata, spawn }: Actor): string {
  return [
    ...SEARCHED_METADATA.map((name) => metadata[name]),
    ...SEARCHED_SPAWN.map((name) => spawn[name]),
    ...Object.values(fieldsOf(metadata.dedicated_drop)),
    ...listOf(metadata.itempool_lists),
    metadata.is_boss && 'boss',
    metadata.is_true_boss && 'true boss',
  ]
    .filter((value) => value && typeof value !== 'object')
    .join(' ');
}

/** All that an actor is found by. It comes a second time without blanks, so that "targetdummy" finds it too. */
export function devActorSearchText(actor: Actor): string {
  const { key, displayName, reference, favorite, derived, categories } = actor;
  const parts = [
    key,
    displayName,
    reference,
    favorite?.label,
    derived,
    ...categories,
    devMetadataSearchText(actor),
  ];
  const text = devNormalizeSearch(parts.join(' '));
  return `${text} ${text.replaceAll(' ', '')}`;
}

const devSearchTokens = (text: string) =>
  devNormalizeSearch(text)
    .split(' ')
    .filter((token) => token.length >= SHORTEST_TOKEN);

function devHasTokenOverlap(left: string, right: string): boolean {
  const others = devSearchTokens(right);
  return devSearchTokens(left).some((token) => others.includes(token));
}

const differs = (text: string, other: string) =>
  text !== '' && devNormalizeSearch(text) !== devNormalizeSearch(other);

/** The label that a new favourite gets. */
export const devFavoriteLabelForActor = ({ displayName, reference, derived }: Actor) =>
  displayName || reference || derived;

/** Names a pick from the list of examples, whose labels may say nothing, or speak of another actor. */
export function devQuickPickLabelInfo({
  key,
  displayName,
  reference,
  derived,
  categories,
}: Actor): LabelInfo {
  const valid = differs(reference, key) && !/^(\?+$|[-_\s]+$|(io|char|ai|bp)[_\s])/i.test(reference);
  const fits =
    !displayName || devHasTokenOverlap(reference, [displayName, key, derived, ...categories].join(' '));
  if (valid && fits)
    return { primary: reference, secondary: differs(displayName, reference) ? `Mapped: ${displayName}` : '' };
  if (displayName) return { primary: displayName, secondary: reference && `Reference: ${reference}` };
  return { primary: derived, secondary: key };
}

/** Names one of the user's favourites. */
export function devMyFavoriteLabelInfo(actor: Actor): LabelInfo {
  const { key, displayName, reference, favorite } = actor;
  const primary = favorite?.label || devFavoriteLabelForActor(actor);
  if (differs(displayName, primary)) return { primary, secondary: `Mapped: ${displayName}` };
  return { primary, secondary: differs(reference, primary) ? `Reference: ${reference}` : key };
}
