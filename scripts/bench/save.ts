import { sampleFiles } from '../../simulator/sample_data/game_data/record_fixture';
import { SAVE_SIZES, sampleSave } from '../../simulator/sample_data/saves';
import { collectManifests } from '../../src/desktop/editor/gamedata/manifests/manifests';
import { augmentMissionTemplatesWithRavorStubs } from '../../src/desktop/editor/save/missions/merges';
import { unlockMaxEverything } from '../../src/desktop/editor/save/presets/composites';
import type { SaveEdit } from '../../src/desktop/editor/save/presets/save_document';
import { setCurrency } from '../../src/desktop/editor/save/presets/values/amounts';
import { KeptParse } from '../../src/desktop/editor/yaml/kept_parse';
import { copyYaml, parseYaml, writeYaml, type YamlRecord } from '../../src/desktop/editor/yaml/yaml_document';
import { type Figure, timeOf } from '../bench';

export const title = 'Reading and writing a 2 MB save';

export async function run(): Promise<Figure[]> {
  const text = sampleSave(SAVE_SIZES.large);
  const document = parseYaml(text);
  const read = await timeOf(() => parseYaml(text));
  const write = await timeOf(() => writeYaml(document));
  const timeOfEdit = (edit: SaveEdit) =>
    timeOf(() => {
      const save = copyYaml(parseYaml(text)) as YamlRecord;
      edit(save);
      return new KeptParse().write(save);
    });
  const data = collectManifests(sampleFiles());
  const manifest = data.RAVOR_MISSION_MANIFEST;
  const sources = { manifest, templates: augmentMissionTemplatesWithRavorStubs(null, manifest) };
  const limit = Math.ceil(3 * (read + write));
  return [
    { name: `read ${(text.length / 1e6).toFixed(1)} MB of YAML`, value: read, unit: 'ms' },
    { name: 'write it', value: write, unit: 'ms' },
    { name: 'change one value', value: await timeOfEdit(setCurrency('cash', 1)), unit: 'ms', limit },
    {
      name: 'unlock and max everything',
      value: await timeOfEdit(unlockMaxEverything(data, sources)),
      unit: 'ms',
      limit,
    },
  ];
}
