import { expect, test } from 'vitest';
import { sampleRecord } from '../../../../../scripts/sample_data/game_data/record_fixture';
import { JUDGED_ITEMS } from '../../../../../scripts/sample_data/judged_items';
import { SERIAL_VALIDATION_CLASS } from './outcome';
import { validateSerialCore } from './validate_serial';

test.each(JUDGED_ITEMS)('$line is judged $asGame, and $asModded as a modded item', (item) => {
  const classOf = (moddedRelaxedValidation: boolean) =>
    validateSerialCore(sampleRecord(), item.line, { moddedRelaxedValidation }).details?.validationClass;
  expect([classOf(false), classOf(true)]).toEqual([
    SERIAL_VALIDATION_CLASS[item.asGame],
    SERIAL_VALIDATION_CLASS[item.asModded],
  ]);
});
