import type { Root } from './inventory';
import type { Definition } from './parts';
import type { Rows } from './table';

const handle = (composition: string) => ({ handle: { value: `inv'${composition}'` } });

/** The compositions that only item pools can drop, as `root.comp_…`. */
function dedicated(roots: readonly Root[]): string[] {
  return roots.flatMap(({ key, slots }) =>
    (slots?.inv_comp ?? []).flatMap((entry) =>
      typeof entry === 'object' && 'key' in entry && entry.definition.bexcludefromglobalpool
        ? [`${key}.${entry.key}`]
        : [],
    ),
  );
}

/** A pool for each of them, save every seventh, which no pool drops. */
export function itemPools(roots: readonly Root[]): Rows {
  return Object.fromEntries(
    dedicated(roots)
      .filter((_, at) => at % 7 !== 6)
      .map((composition, at): [string, Definition] => {
        const name = `ItemPool_Boss_${String(at + 1).padStart(2, '0')}`;
        return [
          name,
          { value: { itempool: { value: name }, items: { value: [{ item: handle(composition) }] } } },
        ];
      }),
  );
}

/** A list that drops several of them. */
export function itemPoolLists(roots: readonly Root[]): Rows {
  const some = dedicated(roots).filter((_, at) => at % 14 === 0);
  return {
    ItemPoolList_Raid: {
      itempoollist: { value: 'ItemPoolList_Raid' },
      itempools: { value: some.map((composition) => ({ pool: { entries: [handle(composition)] } })) },
    },
  };
}
