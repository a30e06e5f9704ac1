/** Questions about items for tools outside the page, and for the browser's console. */
import { groupBy } from '../../../../shared/group_by';
import { publish } from '../../../../shared/publish';
import { leadingInt, wholeTextNumber } from '../../../../shared/text';
import { gameData } from '../../gamedata/game_data';
import { indexOf } from '../../gamedata/index';
import type { GameDataRecord } from '../../gamedata/record';
import { getPartSelectionOrderFromRoot } from '../roots/slot_order';
import {
  getOrValidateSerialResult,
  getReorderedSerialForFailOrder,
  getValidationClassFromResult,
  getValidatorStatusLabelFromResult,
  getValidatorValidStatus,
} from './item_results';
import {
  getInvCompBrowseLabelFromKey,
  getPartLabelFromValidatorData,
  getRootDisplayName,
  getSubPartDisplayName,
  getValidatorCompPartIndex,
  getValidatorDerivedString,
  getValidatorEnhancementCorePart,
  getValidatorInventoryFilterCorpus,
  getValidatorSearchText,
  getValidatorShieldBodyPart,
  getValidatorWeaponBarrelPart,
} from './item_summary';
import { validateSerialCore } from './validate_serial';

type Data = GameDataRecord | null;

const slotsOf = (data: Data, root: Parameters<typeof getPartSelectionOrderFromRoot>[0]) =>
  getPartSelectionOrderFromRoot(root, data).filter((slot) => slot && slot !== 'inv_comp');

/** The slots of an item type, in the builder's order. */
function getTrueforgeSlotOrderForTypeId(data: Data, typeId: unknown) {
  if (!data?.rootDefinitions.length) return { ok: false, reason: 'no_data' } as const;
  const number = wholeTextNumber(typeId, Number.NaN);
  if (Number.isNaN(number)) return { ok: false, reason: 'bad_type_id' } as const;
  const root = indexOf(data).rootByNumber(number);
  return root
    ? { ok: true, rootKey: root.key, slots: slotsOf(data, root) }
    : { ok: false, reason: 'no_root' };
}

/** For each category a root like those of its items, and the slots that it has while no game data tell them. */
const CATEGORIES: readonly { words: RegExp; key: string; basetype?: string; slots?: string }[] = [
  { words: /heavy/i, key: 'bor_hw', basetype: 'heavy_weapon' },
  { words: /rep ?kit/i, key: 'repair_kit' },
  {
    words: /grenade|ordnance/i,
    key: 'grenade_gadget',
    slots: 'body parts245 payload245 stats245 augment245 firmware245 element',
  },
  {
    words: /class mod/i,
    key: 'classmod',
    slots: 'body skills stat234 stat2_234 statspecial_234 firmware234 element',
  },
  { words: /shield/i, key: 'shield', basetype: 'energy_shield' },
  {
    words: /enhancement/i,
    key: 'enhancement',
    slots: 'baseBody247 legendaryPerks stat_247 stat2_247 stat3_247 firmware247 element',
  },
  { words: /^/, key: 'weapon' },
];

/** The same, and for a type that the game data lack those of its category. */
function getTrueforgeSlotsForGuidelines(data: Data, typeId: unknown, category = '') {
  const ofType = getTrueforgeSlotOrderForTypeId(data, typeId);
  if (ofType.ok) return { ...ofType, source: 'root' };
  const { key, basetype = '', slots } = CATEGORIES.find(({ words }) => words.test(category))!;
  const hasData = ofType.reason !== 'no_data';
  return {
    ok: true,
    source: hasData ? 'synthetic' : 'synthetic_nodata',
    rootKey: key,
    slots: slots && !hasData ? slots.split(' ') : slotsOf(data, { key, basetype }),
  };
}

const SAMPLES = 20;
const TEXTS_IN_SIGNATURE = 2;

/** Holds the rules against lines that are known to be sound, and groups the failures by what they say. */
function runVuzedBaselineDiagnostics(data: Data, text: string, { enforceCanonicalOrder = false } = {}) {
  if (!data) return { ok: false, error: 'No data loaded' };
  const lines = text.split('\n').flatMap((line) => line.trim() || []);
  const allFailures = lines.flatMap((serial, at) => {
    const result = validateSerialCore(data, serial, { enforceCanonicalOrder, index: at + 1 });
    if (result.valid) return [];
    const { validationIssues: issues = [], tagErrors = [], exclusionErrors = [] } = result.details ?? {};
    const [error, validationClass] = [result.error ?? 'Invalid', getValidationClassFromResult(result)];
    return { line: result.index, serial, error, validationClass, issues, tagErrors, exclusionErrors };
  });
  const groups = groupBy(allFailures, ({ validationClass, error, issues, tagErrors, exclusionErrors }) => {
    const firsts = [issues, tagErrors, exclusionErrors].map((texts) =>
      texts.slice(0, TEXTS_IN_SIGNATURE).join(' | '),
    );
    return [validationClass, error, ...firsts].join('|');
  });
  return {
    ok: true,
    total: lines.length,
    passed: lines.length - allFailures.length,
    failed: allFailures.length,
    groupedFailures: [...groups].map(([signature, failures]) => ({ signature, count: failures.length })),
    samples: allFailures.slice(0, SAMPLES),
    allFailures,
  };
}

const numberOf = (value: unknown) => leadingInt(value, Number.NaN);

/** Puts them on the page's window; each answers from the game data that are loaded when it is asked. */
export function publishValidator(): void {
  const withData =
    <Rest extends unknown[]>(ask: (data: Data, ...rest: Rest) => unknown) =>
    (...rest: Rest) =>
      ask(gameData(), ...rest);
  publish({
    getOrValidateSerialResult: withData(getOrValidateSerialResult),
    getValidatorStatusLabelFromResult,
    getValidatorValidStatus: withData(getValidatorValidStatus),
    getReorderedSerialForFailOrder: withData(getReorderedSerialForFailOrder),
    getValidatorDerivedString: withData(getValidatorDerivedString),
    getValidatorSearchText: withData(getValidatorSearchText),
    getValidatorInventoryFilterCorpus: withData(getValidatorInventoryFilterCorpus),
    getValidatorCompPartIndex: withData(getValidatorCompPartIndex),
    getValidatorEnhancementCorePart: withData(getValidatorEnhancementCorePart),
    getValidatorShieldBodyPart: withData(getValidatorShieldBodyPart),
    getValidatorWeaponBarrelPart: withData(getValidatorWeaponBarrelPart),
    getInvCompBrowseLabelFromKey: withData(getInvCompBrowseLabelFromKey),
    getTrueforgeSlotOrderForTypeId: withData(getTrueforgeSlotOrderForTypeId),
    getTrueforgeSlotsForGuidelines: withData(getTrueforgeSlotsForGuidelines),
    runVuzedBaselineDiagnostics: withData(runVuzedBaselineDiagnostics),
    getPartLabelFromValidatorData: (line: string, position: unknown) =>
      getPartLabelFromValidatorData(gameData(), line, numberOf(position)),
    getRootDisplayName: (typeId: unknown) => getRootDisplayName(gameData(), numberOf(typeId)),
    getSubPartDisplayName: (typeId: unknown, part: unknown) =>
      getSubPartDisplayName(gameData(), numberOf(typeId), numberOf(part)),
  });
}
