import { all, byId } from '../../../../shared/dom/elements';
import { checkNumbers, latestNumberIn } from '../../../../shared/dom/number_fields';
import { type Choice, fillSelect } from '../../../../shared/dom/select';
import { leadingInt } from '../../../../shared/text';
import { gameManifests } from '../../gamedata/game_data';
import { parseModdedFirmwareBuybackFlagsFromDeserialized } from '../../serial/line_segments';
import { pinnedSignature, replacesParsedSeeds } from '../../shell/seed/loot_signature';
import { builderEl, type TrueforgeInstance, tfEl, trueforgeInstances } from '../instances';
import { changedLine, FIRST_FIELDS, type ItemFields } from '../text/given_item';
import { type Skin, skinOfLine } from '../text/skin_tail';
import { readLine } from '../validator/read_line';
import { newItem, type WorkItem } from '../work_item';

const input = (instance: TrueforgeInstance, id: string) => builderEl<HTMLInputElement>(instance, id);
const flag = (instance: TrueforgeInstance, id: string) => tfEl<HTMLInputElement>(instance, id);
const skinList = (instance: TrueforgeInstance) =>
  builderEl<HTMLSelectElement>(instance, 'skinCustomizationDropdown');
const skinNumber = (instance: TrueforgeInstance) => input(instance, 'skinCustomizationValue');

/** What the fields of a builder say. Only the Modded one has flags. */
export function readItemFields(instance: TrueforgeInstance): ItemFields {
  const number = leadingInt(skinNumber(instance).value, -1);
  return {
    level: String(latestNumberIn(input(instance, 'outputLevel')) || FIRST_FIELDS.level),
    seed: String(latestNumberIn(input(instance, 'outputSeed')) || FIRST_FIELDS.seed),
    firmwareLock: flag(instance, 'firmwareLock')?.checked ?? false,
    buyback: flag(instance, 'buyback')?.checked ?? false,
    skin: skinList(instance).value || (number < 0 ? null : number),
  };
}

/**
 * Ends a press while the builder lacks a number of its items: what was refused must not let the value before it go out.
 * The quantities in the lists of parts are for parts to come, and mostly out of sight.
 */
export function checkItemNumbers({ tabId }: TrueforgeInstance): void {
  for (const area of all('.item-fields, .mi-part-slot-picked-list', byId(tabId))) checkNumbers(area);
}

/** Shows values of an item. The other fields stay. */
export function writeItemFields(
  instance: TrueforgeInstance,
  { level, seed, skin, ...flags }: Partial<ItemFields>,
): void {
  if (level !== undefined) input(instance, 'outputLevel').value = level;
  if (seed !== undefined) input(instance, 'outputSeed').value = seed;
  if (skin !== undefined) showSkin(instance, skin);
  for (const [id, isSet] of Object.entries(flags)) {
    const box = flag(instance, id);
    if (box) box.checked = isSet;
  }
}

/**
 * The values with which an item lies in a file, if it differs from that only in what the fields say: those are then
 * meant for the next item. One that can still go back to its slot is being worked on.
 */
export function storedFields(
  { relaxedPicker }: TrueforgeInstance,
  { slot, stored, line, fields }: WorkItem,
): ItemFields | null {
  if (slot || !stored?.slot || !fields) return null;
  const { firmwareLock, buyback } = fields;
  // Only the Modded builder's fields know of flags.
  const flags = relaxedPicker ? {} : { firmwareLock, buyback };
  const own = { ...fields, ...fieldsOfLine(stored.line), ...flags };
  return changedLine({ line: stored.line, fields: own }, fields) === line ? own : null;
}

/**
 * Takes over what the user has set in the fields. The next item has it too, unless this one goes back to a slot. Those
 * that were begun and lie nowhere else yet share it.
 */
export function followFields(instance: TrueforgeInstance): ItemFields {
  const { item, items, nextFields } = instance;
  const before = item.fields ?? nextFields;
  const fields = readItemFields(instance);
  const isSet = ([name, value]: [string, unknown]) => before[name as keyof ItemFields] !== value;
  const set = Object.fromEntries(Object.entries(fields).filter(isSet));
  if (!item.slot) instance.nextFields = { ...nextFields, ...set };
  for (const other of items.values())
    if (other.fields && !item.stored && !other.stored) other.fields = { ...other.fields, ...set };
  item.fields = fields;
  return fields;
}

/** Ends all items in a builder, with their picks and whatever came along with them. What the user has set stays. */
export function endItems(instance: TrueforgeInstance): void {
  const { items, selectedParts, miPartLines, miModdedExtraPartSlots } = instance;
  for (const ofRoots of [items, selectedParts, miPartLines, miModdedExtraPartSlots]) ofRoots.clear();
  instance.item = newItem();
  writeItemFields(instance, instance.nextFields);
}

/** Puts the user's signature in place of a parsed item's seed, if they want that. */
export function signParsedItem(instance: TrueforgeInstance): void {
  const signature = replacesParsedSeeds() && pinnedSignature();
  if (signature) input(instance, 'outputSeed').value = String(signature);
}

/** What a line says of level, seed, flags and skin. It may have no level or seed. */
function fieldsOfLine(line: string): Partial<ItemFields> {
  const read = readLine(line);
  const { level, seed } = typeof read === 'string' ? { level: null, seed: null } : read.head;
  return {
    ...(level !== null && Number.isFinite(level) && { level: String(level) }),
    ...(seed !== null && { seed: String(seed) }),
    ...parseModdedFirmwareBuybackFlagsFromDeserialized(line),
    skin: skinOfLine(line),
  };
}

/** Shows that in the fields. Those of which the line says nothing stay. */
export const showItemFields = (instance: TrueforgeInstance, line: string) =>
  writeItemFields(instance, fieldsOfLine(line));

/** Skins that came with an item. They are offered even if the game data lack them, or the item would lose its skin. */
const skinsOfItems = new Set<string>();

/** Shows a skin in the list or in the number field, and empties the other. */
function showSkin(instance: TrueforgeInstance, skin: Skin): void {
  const key = typeof skin === 'string' ? skin : '';
  if (key) skinsOfItems.add(key);
  fillSelect(skinList(instance), skinChoices(), key);
  skinNumber(instance).value = typeof skin === 'number' ? String(skin) : '';
}

/** Offers the skins of the present game data in both builders. */
export function refreshSkinCustomizationDropdown(): void {
  const choices = skinChoices();
  for (const instance of trueforgeInstances) fillSelect(skinList(instance), choices);
}

const WEAPON_SKIN = /^Cosmetics_Weapon_(?:Mat|Shiny)/i;

function skinChoices(): Choice[] {
  const { RAVOR_WEAPON_SKIN_OPTIONS: skins = [], RAVOR_ALL_COSMETICS: unlocks = [] } = gameManifests() ?? {};
  const labels = new Map(
    skins.map(({ invCustom, label, serialIndex }) => [
      invCustom,
      `${label}${serialIndex === null ? '' : ` #${serialIndex}`} — ${invCustom}`,
    ]),
  );
  const unlocked = skins.length ? [] : unlocks.map((id) => id.slice(id.lastIndexOf('.') + 1));
  const keys = new Set([
    ...labels.keys(),
    ...unlocked.filter((key) => WEAPON_SKIN.test(key)).sort(),
    ...skinsOfItems,
  ]);
  return [
    { value: '', label: '— None (dropdown) —' },
    ...[...keys].map((value) => ({ value, label: labels.get(value) ?? value, data: true })),
  ];
}

/** Tells of every change to a builder's fields. Of the two skin fields, the one that was filled last counts. */
export function onItemFields(instance: TrueforgeInstance, changed: () => void): void {
  const [list, number] = [skinList(instance), skinNumber(instance)];
  list.addEventListener('change', () => {
    if (list.value) number.value = '';
    changed();
  });
  number.addEventListener('input', () => {
    if (number.value.trim()) list.value = '';
    changed();
  });
  for (const id of ['outputLevel', 'outputSeed', 'firmwareLock', 'buyback']) {
    for (const event of ['input', 'change']) tfEl(instance, id)?.addEventListener(event, changed);
  }
}
