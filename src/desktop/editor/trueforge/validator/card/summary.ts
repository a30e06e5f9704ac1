/** The lines at the top of a result card. */

import { datum, make, type Piece } from '../../../../../shared/dom/elements';
import { fact } from '../../facts';
import type { LootNotes } from '../loot_notes';
import { ORANGE, PURPLE, RED } from '../outcome';
import type { SerialValidationDetails } from '../result';
import type { ValidatedPart } from '../validated_part';
import { itemNamesOf } from './card_model';
import { callout, joined, marked } from './pieces';

type Head = Partial<
  Pick<SerialValidationDetails, 'rootSerial' | 'rootKey' | 'rootName' | 'level' | 'seed' | 'seed2'>
>;

const shown = (number: number | null | undefined) => (Number.isFinite(number) ? String(number) : 'N/A');

/** Item type, level and seed, as far as they could be read. */
export function headFacts({ rootSerial, rootKey, rootName, level, seed, seed2 }: Head): HTMLElement[] {
  const name = rootName && rootName !== rootKey ? `${rootKey} - ${rootName}` : rootKey;
  return [
    fact(
      'Root Serial:',
      datum(`${shown(rootSerial)} `),
      rootKey ? datum(`(${name})`) : marked(RED, '(Not Found)'),
    ),
    fact('Level:', datum(shown(level))),
    fact('Seed:', datum(shown(seed) + (Number.isFinite(seed2) ? `, ${seed2}` : ''))),
  ];
}

/** The item by the names of its parts; nothing when they have none. */
export function nameFact(parts: readonly ValidatedPart[]): Piece {
  const names = itemNamesOf(parts).map((name) => datum(name));
  return names.length > 0 && fact('Name:', ...joined(names, ' / '));
}

/** What speaks against an item's ever dropping. */
export function lootCallouts({
  genericLegendaryDropNote,
  lootSourceNote,
  npcWeaponNote,
}: LootNotes): Piece[] {
  const box = (
    color: string,
    title: string,
    note: { message: string; qualifiedKey?: string | null } | null,
  ) =>
    note &&
    callout(
      color,
      title,
      make('p', { text: note.message }),
      note.qualifiedKey && fact('Composition:', make('code', { text: note.qualifiedKey })),
    );
  return [
    box(RED, 'GENERIC Legendary — invalid drop', genericLegendaryDropNote),
    box(ORANGE, 'Loot source warning (indexed pools)', lootSourceNote),
    box(PURPLE, 'NPC Only', npcWeaponNote),
  ];
}
