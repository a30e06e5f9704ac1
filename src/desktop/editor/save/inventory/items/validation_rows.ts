import { breather } from '../../../../../shared/time';
import { gameData } from '../../../gamedata/game_data';
import type { GameDataRecord } from '../../../gamedata/record';
import { classicCatalogue, type Section } from '../../../host_catalogue/catalogue';
import { getSaveEditorManufacturerTypeFromRootKey } from '../../../trueforge/roots/classify';
import {
  getOrValidateSerialResult,
  getValidationClassFromResult,
  getValidatorStatusLabelFromResult,
  type ItemStatus,
} from '../../../trueforge/validator/item_results';
import { getValidatorSearchText } from '../../../trueforge/validator/item_summary';
import { NO_ITEM_CODE, NOT_CHECKED, type Unjudged } from '../../../trueforge/validator/outcome';
import type { SerialValidationResult } from '../../../trueforge/validator/result';
import { getItemInfoFromDecoded } from '../catalogue/item_info';
import { lineOf } from './item_lines';
import { namingPartOf, rootTitleOf } from './item_names';
import { rarityOfItem } from './item_rarity';

/** The verdict on an item, and all that its card says of it. Items are always judged as those of the game. */
export interface SaveItemValidationRow {
  readonly statusLabel: ItemStatus | Unjudged | 'No decode' | 'Validator N/A' | 'Decoding…';
  /** Its item-code line; empty without one. */
  readonly line: string;
  readonly level: string;
  /** Manufacturer and type: "Jakobs Pistol". */
  readonly typeLine: string;
  /** What the game data call its type. */
  readonly title: string;
  /** The name of the part that it is known by. */
  readonly npName: string;
  readonly rarity: string | null;
  /** In lower case. */
  readonly filterSearchText: string;
}

const BLANK = {
  line: '',
  level: '',
  typeLine: '',
  title: '',
  npName: '',
  rarity: null,
  filterSearchText: '',
};
const WAITING: SaveItemValidationRow = { ...BLANK, statusLabel: 'Decoding…' };
const UNDECODED: SaveItemValidationRow = { ...BLANK, statusLabel: 'No decode' };

/** By line, for one set of game data and one classic catalogue. */
let known = {
  data: null as GameDataRecord | null,
  classic: null as Section | null,
  rows: new Map<string, SaveItemValidationRow>(),
};

/** The row of a serial: the very same one for as long as nothing that it says changes. */
export function validationRowOf(serial: string): SaveItemValidationRow {
  const line = lineOf(serial);
  if (!line) return line === undefined ? WAITING : UNDECODED;
  const data = gameData();
  const classic = classicCatalogue.gameData;
  if (known.data !== data || known.classic !== classic) known = { data, classic, rows: new Map() };
  if (!known.rows.has(line)) known.rows.set(line, makeValidationRow(data, line));
  return known.rows.get(line)!;
}

/** Works out the rows of many items and lets the page breathe meanwhile; `goOn` ends that by answering false. */
export async function warmSaveEditorValidatorForList(
  items: readonly { serial: string }[],
  goOn: (done: number) => boolean,
): Promise<void> {
  const breathe = breather();
  for (const [at, { serial }] of items.entries()) {
    validationRowOf(serial);
    const pause = breathe();
    if (!pause) continue;
    await pause;
    if (!goOn(at + 1)) return;
  }
}

/** What can be said of an item-code line. Without game data that is little, and no verdict. */
export function makeValidationRow(data: GameDataRecord | null, line: string): SaveItemValidationRow {
  const result = getOrValidateSerialResult(data, line);
  const { details } = result;
  const info = getItemInfoFromDecoded(classicCatalogue, line);
  const { manufacturer, type } = getSaveEditorManufacturerTypeFromRootKey(data, details?.rootKey ?? '');
  const facts = {
    level: line.split('|', 1)[0]!.split(',')[3]?.trim() ?? '',
    typeLine: `${info.manufacturer || manufacturer} ${info.type || type}`.trim(),
    title: details ? rootTitleOf(details) : '',
    npName: details ? namingPartOf(data, details) : '',
    rarity: rarityOfItem(details?.validatedParts ?? [], info.rarity),
  };
  return {
    ...facts,
    line,
    statusLabel: data ? statusOf(result) : 'Validator N/A',
    filterSearchText: [getValidatorSearchText(data, line), ...Object.values(facts)].join(' ').toLowerCase(),
  };
}

/** An item whose type the game data lack is not invalid: nobody has looked at its parts. */
function statusOf(result: SerialValidationResult): ItemStatus | Unjudged {
  const found = getValidationClassFromResult(result);
  return found === NOT_CHECKED || found === NO_ITEM_CODE ? found : getValidatorStatusLabelFromResult(result);
}
