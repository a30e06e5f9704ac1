import { listAt, namesOf, recordAt, setAt, textAt, valueAt, type YamlPath } from '../../yaml/yaml_paths';
import { failed, LOCAL, mentions, type ProfileData, type Result, SHARED } from '../profile_data';
import { AMOUNTS, type Range, refusalOfNumber } from '../whole_numbers';

// Shared currencies and vault cards. Where a profile keeps them is not known for sure: the editor offers the whole
// numbers that it finds in the shapes of a character save, and adds none.

const VAULT_CARD_MAX_LEVEL = 9999;
const CARD_FIELDS: Record<string, Range> = { level: [1, VAULT_CARD_MAX_LEVEL], points: AMOUNTS };

/** A whole number of the profile that can be set. */
export interface Amount {
  /** Its key, or its card's type and its key. */
  readonly label: string;
  readonly path: YamlPath;
  readonly range: Range;
  readonly value: number;
}

function firstFound(
  profile: Readonly<ProfileData>,
  offersAt: (place: YamlPath) => Omit<Amount, 'value'>[],
): Amount[] {
  const amountsAt = (place: YamlPath) =>
    offersAt(place)
      .map((offer) => ({ ...offer, value: valueAt(profile, offer.path) }))
      .filter((amount): amount is Amount => Number.isInteger(amount.value));
  return [SHARED, LOCAL].map(amountsAt).find((amounts) => amounts.length) ?? [];
}

/** The profile's currencies. */
export const currenciesOf = (profile: Readonly<ProfileData>) =>
  firstFound(profile, (place) =>
    namesOf(recordAt(profile, [...place, 'currencies']) ?? {}).map((label) => ({
      label,
      path: [...place, 'currencies', label],
      range: AMOUNTS,
    })),
  );

/** The levels and points of the profile's vault cards. */
export const vaultCardsOf = (profile: Readonly<ProfileData>) =>
  firstFound(profile, (place) =>
    (listAt(profile, [...place, 'experience']) ?? []).flatMap((entry, at) => {
      const type = textAt(entry, ['type']) ?? '';
      if (!mentions(type, 'vaultcard')) return [];
      return Object.entries(CARD_FIELDS).map(([key, range]) => ({
        label: `${type} ${key}`,
        path: [...place, 'experience', at, key],
        range,
      }));
    }),
  );

/** What tells an amount from all others, also after the text has changed. */
export const keyOfAmount = ({ label, path }: Amount) => [label, ...path].join('\n');

/** Sets an amount that the profile still has. */
export function setAmount(profile: ProfileData, key: string, value: number): Result {
  const amount = [...currenciesOf(profile), ...vaultCardsOf(profile)].find(
    (each) => keyOfAmount(each) === key,
  );
  if (!amount) return failed('The profile no longer has this value.');
  const refusal = refusalOfNumber(value, amount.range);
  if (refusal) return failed(refusal);
  setAt(profile, amount.path, value);
  return { ok: true };
}
