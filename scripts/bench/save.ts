import { SAVE_SIZES, sampleSave } from '../../simulator/sample_data/saves';
import { KeptParse } from '../../src/desktop/editor/yaml/kept_parse';
import { copyYaml, parseYaml, writeYaml } from '../../src/desktop/editor/yaml/yaml_document';
import { type Figure, timeOf } from '../bench';

export const title = 'Reading and writing a 2 MB save';

export async function run(): Promise<Figure[]> {
  const text = sampleSave(SAVE_SIZES.large);
  const document = parseYaml(text);
  const read = await timeOf(() => parseYaml(text));
  const write = await timeOf(() => writeYaml(document));
  const change = await timeOf(() => {
    const save = copyYaml(parseYaml(text)) as { state: { currencies: { cash: number } } };
    save.state.currencies.cash++;
    return new KeptParse().write(save);
  });
  return [
    { name: `read ${(text.length / 1e6).toFixed(1)} MB of YAML`, value: read, unit: 'ms' },
    { name: 'write it', value: write, unit: 'ms' },
    { name: 'change one value', value: change, unit: 'ms', limit: Math.ceil(3 * (read + write)) },
  ];
}
