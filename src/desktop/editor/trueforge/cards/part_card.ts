/** The tile by which a part is picked. */
import { datum, make } from '../../../../shared/dom/elements';
import { partNumber } from '../../gamedata/index';
import type { DepEntry } from '../../gamedata/record';
import { renderBadgePills } from '../loot/badge_pills';
import { getInvCompBadges } from '../loot/badges';
import { getTrueforgeInvCompPartDisplayName } from '../names/composition_names';
import { getPartDebugDisplayDescription } from '../names/debug_names';
import { getDisplayNameForPart, getFriendlyPartName } from '../names/part_names';
import {
  entryHasNpcWeaponBasetag,
  isBareGenericLegendaryInvalidDrop,
  isInvCompMissingIndexedLootSource,
} from '../rules/loot_sources';
import { PASSIVES } from '../rules/passive_tiers';
import type { PartValidityState } from '../rules/scoped_rules';
import { formatValidationTags } from '../rules/tags';
import { partStatLines } from '../stats/stat_view';
import { formatDeserializedPartToken } from '../text/part_tokens';
import { isOfferedWithWarning, MODDING_WARNING } from '../validator/part_origins';
import { buildDepItemSearchText } from './part_search';
import { passiveHead } from './passive_head';
import { passiveInfo } from './passives';
import type { Draft } from './slot_model';

/** All that picks can change about a card; while it stays the same, so does the card. */
export interface PartState {
  /** Whether the part still holds; null while it is not picked. */
  readonly validity: PartValidityState | null;
  readonly isDisabled: boolean;
  /** The colour of the item's rarity, where the card shows it. */
  readonly outline: string | null;
}

/**
 * Looks by the status of a picked part. 'valid' also serves parts that are not picked, because
 * partCard falls back to it, so it must add neither class nor mark.
 */
const STATUS_LOOKS = {
  valid: { className: '', mark: '' },
  'order-conflict': { className: 'order-conflict-selected', mark: ' ⚠' },
  'hard-invalid': { className: 'invalid-selected', mark: ' ⛔' },
};

/**
 * Compositions have a naming function of their own. For other parts a display name from the data
 * wins; failing that, the simple view makes a friendly name from the key and the advanced view
 * shows the key itself.
 */
function nameOf({ data, root, isSimple }: Draft, part: DepEntry): string {
  if (part.depTableName === 'inv_comp') return getTrueforgeInvCompPartDisplayName(data, root, part);
  return (
    getDisplayNameForPart(part, data.invNamePartDisplayNames) ??
    (isSimple ? getFriendlyPartName(part.key) : part.key)
  );
}

/** Makes the card of a part. Its slot listens for the click. */
export function partCard(
  draft: Draft,
  part: DepEntry,
  { validity, isDisabled, outline }: PartState,
): HTMLElement {
  const { data, root, isSimple } = draft;
  const name = nameOf(draft, part);
  // A part without a number can't be written as a token, so the head leaves it out and the search
  // text gets an empty string.
  const token = partNumber(part) === null ? '' : formatDeserializedPartToken(data, root, part);
  const { className, mark } = STATUS_LOOKS[validity?.status ?? 'valid'];
  // Stays null for parts that are not passives, which then keep the plain head.
  const passive = part.depTableName === PASSIVES ? passiveInfo(data, root, part) : null;
  // A card carries at most one warning: compositions are judged by their loot sources, other parts
  // by their origin.
  const warning = part.depTableName === 'inv_comp' ? lootWarning(draft, part) : originWarning(draft, part);
  // A passive is titled by its skill where one is found. The tick belongs to the simple view only,
  // while the mark for a failing pick shows in both: a picked part with an order conflict ends in
  // ' ✓ ⚠' in the simple view and in ' ⚠' in the advanced one.
  const head = make(
    'div',
    { class: isSimple ? 'dep-item-head' : 'dep-item-head--bold' },
    datum(passive?.skill?.name ?? name),
    token && datum(` ${token}`, 'dep-item-serial-muted'),
    validity && isSimple && ' ✓',
    mark,
    isDisabled && ' (Disabled)',
  );
  const note = getPartDebugDisplayDescription(part);
  const tooltip = isSimple
    ? simpleTooltip(isDisabled)
    : advancedTooltip(part, isDisabled, passive?.skill?.name);
  const classes = [
    'dep-item',
    isDisabled ? 'disabled' : 'selectable',
    validity && 'selected',
    className,
    warning?.className,
  ];
  // A disabled card does not get the button's own disabled attribute, so it can still be focused
  // and clicked. The class, aria-disabled and isSelectable carry the state, and whoever handles
  // the click has to heed it.
  const card = make(
    'button',
    {
      type: 'button',
      class: classes.filter(Boolean).join(' '),
      title: [tooltip, validity?.message].filter(Boolean).join(' | '),
      'aria-pressed': String(validity !== null),
      'aria-disabled': isDisabled && 'true',
      data: {
        partId: `${root.key}_${part.key}`,
        rootKey: root.key,
        partKey: part.key,
        tableName: part.depTableName,
        isSelectable: String(!isDisabled),
        depSearch: buildDepItemSearchText(data, part, name, token),
      },
    },
    passive ? passiveHead(passive, part.key, head, isSimple) : head,
    validity?.message && make('div', { class: 'dep-item-refusal', text: validity.message }),
    note && datum(note, 'dep-item-debug-display'),
    warning && make('div', { class: 'dep-item-loot-warn', text: warning.text }),
    ...details(draft, part),
  );
  // Handed over as a CSS custom property, so the stylesheet decides where the colour goes. Without
  // an outline the card doesn't set it.
  if (outline) card.style.setProperty('--outline', outline);
  return card;
}

const simpleTooltip = (isDisabled: boolean) =>
  isDisabled ? 'Slot disabled - cannot select' : 'Click to select this part';

/**
 * With depIndex 4, serialIndex 7 and a disabled slot this gives 'depIndex: 4, serialIndex: 7 (Slot
 * disabled - Count: 0)'; a skill's name follows after ' | '.
 */
function advancedTooltip(
  { depIndex, serialIndex }: DepEntry,
  isDisabled: boolean,
  skill: string | undefined,
): string {
  const numbers = `depIndex: ${depIndex}, serialIndex: ${serialIndex}${isDisabled ? ' (Slot disabled - Count: 0)' : ''}`;
  return skill ? [numbers, `Skill: ${skill}`].join(' | ') : numbers;
}

/**
 * Loot is judged by the root that lists the composition, which need not be the card's. The trim
 * matters because a key of mere spaces would count as present and keep the card's root from
 * stepping in.
 */
const lootRootOf = ({ root }: Draft, { rootKey }: DepEntry) => rootKey.trim() || root.key;

/** The first reason to doubt that the game drops a composition. */
function lootWarning(draft: Draft, composition: DepEntry) {
  const rootKey = lootRootOf(draft, composition);
  // The order is the precedence, as find takes the first entry that applies. All three checks run
  // before find does, so none may rely on an earlier one having failed. A composition with no
  // doubts gives undefined.
  return [
    {
      applies: isBareGenericLegendaryInvalidDrop(composition, rootKey),
      className: 'loot-invalid',
      text: '✗ GENERIC Legendary — invalid drop. Use a unique comp (comp_05_legendary_*), not bare comp_05_legendary.',
    },
    {
      applies: isInvCompMissingIndexedLootSource(draft.data, composition, rootKey),
      className: 'loot-unknown',
      text: '⚠ Likely no normal drop source — global pool excluded and no dedicated pool in loaded data.',
    },
    {
      applies: entryHasNpcWeaponBasetag(composition),
      className: 'loot-npc',
      text: 'NPC Only — npc_weapon basetag; not normal player-ground loot.',
    },
  ].find(({ applies }) => applies);
}

function originWarning({ data, root }: Draft, part: DepEntry) {
  return isOfferedWithWarning(data, root, part)
    ? { className: 'loot-unknown', text: MODDING_WARNING }
    : undefined;
}

/**
 * Gathers badges, stats and tags in that order. The simple view gets them loose; the advanced view
 * wraps them in one block, unless there are none, so that no empty box appears.
 */
function details(draft: Draft, part: DepEntry): HTMLElement[] {
  const { data, isSimple } = draft;
  const badges =
    part.depTableName === 'inv_comp' &&
    renderBadgePills(getInvCompBadges(data, part, lootRootOf(draft, part)));
  // A block may be one element, a list of them, or false or null when it doesn't apply; flatMap
  // brings all of these into one flat list.
  const blocks = [badges, ...partStatLines(part, data, isSimple), tagBlock(part, isSimple)].flatMap(
    (block) => block || [],
  );
  if (isSimple || !blocks.length) return blocks;
  return [
    make(
      'div',
      { class: 'dep-item-advanced-block' },
      make('div', { class: 'dep-item-details-body' }, ...blocks),
    ),
  ];
}

/**
 * Each name is both the field read from the part and the class of its line, so a rename has to
 * reach the stylesheet too. The lines appear in this order.
 */
const TAG_LISTS = [
  ['addtags', '+'],
  ['basetags', '◆'],
  ['dependencytags', '→'],
  ['exclusiontags', '✗'],
] as const;
const TAGS_IN_SIMPLE_VIEW = 3;

function tagBlock(part: DepEntry, isSimple: boolean): HTMLElement | null {
  const lines = TAG_LISTS.flatMap(([list, mark]) => {
    const tags = formatValidationTags(part[list]);
    const shown = isSimple ? tags.slice(0, TAGS_IN_SIMPLE_VIEW) : tags;
    if (!shown.length) return [];
    // The dots tell that tags were cut. In the simple view five tags a to e read 'a, b, c...',
    // while exactly three read 'a, b, c'.
    const text = shown.join(', ') + (shown.length < tags.length ? '...' : '');
    return make('div', { class: `dep-item-tag-line ${list}` }, make('b', { text: mark }), ` ${text}`);
  });
  const className = isSimple ? 'dep-item-tag-block--simple' : 'dep-item-tag-block';
  return lines.length ? make('div', { class: className, 'data-i18n-skip': true }, ...lines) : null;
}
