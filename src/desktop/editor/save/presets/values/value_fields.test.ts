// @vitest-environment happy-dom
import { afterAll, expect, it } from 'vitest';
import { addTexts } from '../../../../../i18n/catalogue';
import { LOCALES } from '../../../../../i18n/locales';
import { setLanguage } from '../../../../../i18n/runtime';
import { parseYaml } from '../../../yaml/yaml_document';
import { VALUE_GROUPS } from './value_fields';

afterAll(() => setLanguage('en'));

it.each(LOCALES)('money as the language %s writes it is read back as the same amount', (language) => {
  addTexts(language, {});
  setLanguage(language);
  const cash = VALUE_GROUPS.flatMap(({ fields }) => fields).find(({ id }) => id === 'preset-input-cash')!;
  const shown = cash.shown(parseYaml('state: {currencies: {cash: 9007199254740993}}'));
  if (language === 'de') expect(shown).toBe('9.007.199.254.740.993');
  const save = { state: { currencies: { cash: 1 } } };
  const edit = cash.read(shown);
  if (typeof edit === 'function') edit(save);
  expect(save.state.currencies.cash).toBe(9007199254740993n);
});
