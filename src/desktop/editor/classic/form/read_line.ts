/** Fills the classic form from an item's line or serial. */
import { make, maybeById } from '../../../../shared/dom/elements';
import { fieldsOf } from '../../../../shared/loose_data';
import { errorText } from '../../../../shared/text';
import { classicCatalogue } from '../../host_catalogue/catalogue';
import { getLocalApiUrl } from '../../serial/addresses';
import { parseItemLine } from '../../serial/item_line';
import { askService, ENCODE_ONE_TIMEOUT } from '../../serial/service';
import { seedOfParsedItem } from '../../shell/seed/loot_signature';
import { showStatus } from '../form_status';
import { renderParts } from '../parts/part_list';
import { typeIdOfHeader } from './classic_line';
import { boxText, field, getOutputCode, outputLine, setBox, setShown, setTicked } from './fields';
import { classicForm, showGuidelines } from './form_state';
import { serializeCode } from './serialize_queue';
import { selectItemType } from './type_selectors';

const SERIALIZE_AFTER = 300;
const LISTED_SKIN = /^Cosmetics_Weapon_(Mat|Shiny)/;

let readings = 0;

const refuse = (message: string) => showStatus('outputStatus', message, 'error');

/** Reads the line or serial in a box into the form, and says in the status line how that went. */
export async function parseItemCode(sourceElementId = 'itemCodeInput'): Promise<void> {
  try {
    if (!maybeById(sourceElementId)) {
      console.error(`The page has no element "${sourceElementId}" to read an item code from.`);
      return;
    }
    const text = boxText(sourceElementId).trim().replace(/\s+/g, ' ');
    const isOvertaken = beginReading(sourceElementId);
    if (!text) refuse('⚠️ Please enter an item code');
    const line = text.startsWith('@') ? await decode(text, isOvertaken) : text;
    if (!line) return;
    fillForm(line);
    showStatus('outputStatus', '✅ Item code parsed successfully!', 'success');
    setShown('typeIdWarning', false);
    if (sourceElementId === 'outputCode') setBox('itemCodeInput', line);
  } catch (error) {
    console.error('Error parsing code:', error, boxText(sourceElementId));
    refuse(`❌ Error parsing code: ${errorText(error)}`);
  } finally {
    classicForm.isUpdatingFromCode = false;
  }
}

/** Reads a line that a caller brings. */
export async function loadExample(code: string): Promise<void> {
  if (!field('itemCodeInput')) return;
  setBox('itemCodeInput', code);
  await parseItemCode();
}

/** Answers a test for whether the user has gone on since: to another reading, another text or another item. */
function beginReading(sourceElementId: string): () => boolean {
  const [reading, source, output] = [++readings, boxText(sourceElementId), getOutputCode()];
  return () => reading !== readings || source !== boxText(sourceElementId) || output !== getOutputCode();
}

/** The line of a serial; empty when it comes too late, or when the service gave none, which the user is told. */
async function decode(serial: string, isOvertaken: () => boolean): Promise<string> {
  showStatus('outputStatus', '⏳ Deserializing Base85 code...', 'success');
  const reply = await askService(getLocalApiUrl(), { serial_b85: serial }, ENCODE_ONE_TIMEOUT);
  if (isOvertaken()) return '';
  const { error, deserialized } = reply.ok
    ? fieldsOf(reply.body)
    : { error: reply.message, deserialized: '' };
  if (!error && deserialized && typeof deserialized === 'string') {
    setBox('itemCodeInput', deserialized);
    return deserialized;
  }
  const message = `❌ Error deserializing: ${error || 'No deserialized data in response'}`;
  console.error(message);
  refuse(message);
  return '';
}

function fillForm(text: string): void {
  const line = parseItemLine(text);
  const typeId = typeIdOfHeader(classicCatalogue, line.type);
  selectItemType(typeId);
  classicForm.parsedTypeId = typeId;
  setBox('level', line.level);
  setBox('seed', seedOfParsedItem(line.seed));
  setTicked('firmwareLock', line.firmwareLock);
  setTicked('buybackFlag', line.buyback);
  showSkin(String(line.cosmetic ?? ''));
  classicForm.currentParts = line.parts;
  renderParts();
  showGuidelines(typeId);
  setTimeout(() => outputLine() && serializeCode(), SERIALIZE_AFTER);
}

function showSkin(skin: string): void {
  const list = maybeById<HTMLSelectElement>('skinCustomizationDropdown');
  const isListed = list && LISTED_SKIN.test(skin);
  // A skin that the list lacks would otherwise be missing from the line that is written next.
  if (isListed && ![...list.options].some(({ value }) => value === skin)) {
    list.append(make('option', { value: skin, text: skin, data: { i18nSkip: '' } }));
  }
  setBox('skinCustomizationDropdown', isListed ? skin : '');
  setBox('skinCustomizationValue', isListed ? '' : skin);
}
