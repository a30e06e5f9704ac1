import { expect, test } from 'vitest';
import { sampleRecord } from '../../../../../simulator/sample_data/game_data/record_fixture';
import { modded, type SampleItem, sampleItem } from '../../../../../simulator/sample_data/item_codes';
import { JUDGED_ITEMS } from '../../../../../simulator/sample_data/judged_items';
import { Random } from '../../../../../simulator/sample_data/random';
import { SERIAL_VALIDATION_CLASS } from './outcome';
import { validateSerialCore } from './validate_serial';

const data = sampleRecord();

test.each(JUDGED_ITEMS)('$line is judged $asGame, and $asModded as a modded item', (item) => {
  const classOf = (moddedRelaxedValidation: boolean) =>
    validateSerialCore(data, item.line, { moddedRelaxedValidation }).details?.validationClass;
  expect([classOf(false), classOf(true)]).toEqual([
    SERIAL_VALIDATION_CLASS[item.asGame],
    SERIAL_VALIDATION_CLASS[item.asModded],
  ]);
});

test('all other items of the sample data are as the game makes them, or modded where they are called so', () => {
  const random = new Random(1);
  const items = Array.from({ length: 300 }, () => sampleItem(random));
  const isValid = ({ line }: SampleItem) => validateSerialCore(data, line).valid;
  expect(items.filter((item) => !isValid(item) || isValid(modded(item)))).toEqual([]);
});
