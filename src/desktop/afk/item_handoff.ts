import { byId, make } from '../../shared/dom/elements';
import { leadTo } from '../../shared/dom/focus';
import { onPress } from '../../shared/dom/press';
import { setLine } from '../../shared/dom/status_text';
import { textOf } from '../../shared/text';
import { type Bl4CatalogEntry, bl4ValidSerialEntries } from '../items/catalogue/catalogue_model';
import { activeBl4Entry, bl4SelectedEntries } from '../items/catalogue/catalogue_rows';
import { setBl4Status } from '../items/catalogue/catalogue_status';
import { serialValidationMessage } from '../items/delivery/delivery_text';
import { invSelectedEntries } from '../items/inventory/inventory_selection';
import { bookmarkSerialLinesForEntries } from '../items/saved/saved_model';
import { savedDeliveryEntries } from '../items/saved/saved_selection';
import { revealDockedPanel } from '../panel_layout/panel_layout';
import { switchTab, uncover } from '../shell/tabs';
import { workspace } from '../workspace/workspace';
import { lootList } from './config_form';
import { addedKind, appendLoot, type LootAdded } from './settings';

/** A place where the user picks items. */
interface Source {
  name: string;
  /** What the strip stands behind. */
  after: string;
  help: string;
  add(guaranteed: boolean): LootAdded;
  /** The ids of the two buttons that add, where other parts of the page point at them. */
  buttons?: [pool: string, guaranteed: string];
}

const PICK = 'Select items here, then add them to your AFK setup. Review the list before starting AFK.';
const TYPE = 'Use one encoded @U serial per line. Adds to your saved setup; review it before starting AFK.';

const fieldRows = (id: string) => [{ serial: byId<HTMLTextAreaElement>(id).value }];

const SOURCES: readonly Source[] = [
  {
    name: 'catalog',
    after: '#bl4DeliveryStatus',
    help: PICK,
    add: (guaranteed) => addCatalogLoot(bl4SelectedEntries(), guaranteed),
    buttons: ['bl4AddToAfkBtn', 'bl4AddGuaranteedAfkBtn'],
  },
  {
    name: 'bookmarks',
    after: '#savedDeliveryStatus',
    help: 'Select items here, then add them to your AFK setup. For a folder, use Select All in that folder first.',
    add: (guaranteed) => addRows(savedDeliveryEntries(), guaranteed),
  },
  {
    name: 'inventory',
    after: '.inv-count-row + p',
    help: PICK,
    add: (guaranteed) => addRows(invSelectedEntries(), guaranteed),
  },
  {
    name: 'serials',
    after: '.field:has(> #boostSerialText)',
    help: TYPE,
    add: (guaranteed) => addRows(fieldRows('boostSerialText'), guaranteed),
  },
  {
    name: 'converter',
    after: '.field:has(> #serialToolsSerialized)',
    help: TYPE,
    add: (guaranteed) => addRows(fieldRows('serialToolsSerialized'), guaranteed),
  },
];

/** Puts a way into the lobby's loot lists beside every place where the user picks items. */
export function wireAfkHandOffs(): void {
  for (const source of SOURCES) document.querySelector(source.after)?.after(strip(source));
  onPress(byId('bl4AddThisToAfkBtn'), () => {
    const entry = activeBl4Entry();
    addCatalogLoot(entry ? [entry] : [], false);
  });
}

function strip({ name, help, add, buttons }: Source): HTMLElement {
  const line = make('p', { class: 'muted-line', role: 'status' });
  let lastWasGuaranteed = false;
  const addTo = (guaranteed: boolean) => () => {
    const added = add(guaranteed);
    if (added.ok) lastWasGuaranteed = guaranteed;
    setLine(line, added.message, addedKind(added));
  };
  const row = make(
    'div',
    { class: 'button-row' },
    button('pool', 'Add to AFK loot pool', addTo(false), buttons?.[0]),
    button('guaranteed', 'Add to guaranteed items', addTo(true), buttons?.[1]),
    button('review', 'Review AFK list', () => review(lastWasGuaranteed)),
  );
  const heading = make('strong', { text: 'Prepare AFK items' });
  return make(
    'section',
    { class: 'afk-item-handoff', data: { afkSource: name } },
    heading,
    make('p', { class: 'muted-line', text: help }),
    row,
    line,
  );
}

function button(role: string, text: string, work: () => void, id?: string): HTMLElement {
  const element = make('button', { id, type: 'button', text, data: { afkHandoff: role } });
  onPress(element, work);
  return element;
}

const refused = (message: string): LootAdded => ({ ok: false, message });

/** All of the rows are added, or none. */
function addRows(picked: readonly { serial?: string }[], guaranteed: boolean): LootAdded {
  if (!picked.length) return refused('Select items or enter serials first. Nothing added.');
  const rows = picked.map(({ serial }) => ({ serial: textOf(serial) }));
  const codes = bookmarkSerialLinesForEntries(rows);
  if (rows.some(({ serial }) => !serial) || codes.some((code) => serialValidationMessage(code)))
    return refused(
      'One or more entries are not encoded @U serials. Nothing added. Convert decoded text in Serial Converter first.',
    );
  return appendLoot(codes, guaranteed);
}

function addCatalogLoot(rows: readonly Bl4CatalogEntry[], guaranteed: boolean): LootAdded {
  const added =
    bl4ValidSerialEntries(rows).length < rows.length
      ? refused('One or more selected items have invalid codes. Nothing added to AFK.')
      : appendLoot(
          rows.map(({ serial }) => textOf(serial)),
          guaranteed,
        );
  setBl4Status(added.message, addedKind(added));
  return added;
}

function review(guaranteed: boolean): void {
  if (workspace.enabled) workspace.open('boosting', 'afk');
  else switchTab('boosting');
  const list = lootList(guaranteed);
  uncover(list);
  revealDockedPanel(list);
  leadTo(list, { block: 'center' });
}
