import { expect, test } from 'vitest';
import { combineBuildMultipliers } from './build_multipliers';

const stat = (...values: unknown[]) =>
  new Map([['Damage', values.map((value) => ({ struct: 'Struct', rowname: null, value }))]]);

test('scales multiply and values add; an unset one changes nothing', () => {
  const parts = [
    { multipliers: { Scale: stat(1.5, 0), Add: stat(2) } },
    {},
    { multipliers: { Scale: stat(3), Add: stat(undefined, 5) } },
  ];
  expect(combineBuildMultipliers(parts)).toEqual(
    new Map([
      ['Scale', new Map([['Damage', { total: 4.5, sources: 3 }]])],
      ['Add', new Map([['Damage', { total: 7, sources: 3 }]])],
    ]),
  );
});
