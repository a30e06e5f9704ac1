/*
 * Draws one box for each black market slot, with a search, an item picker and a game stage field.
 * Each draw reads the rows from the profile and parses them against the legendary items of the
 * loaded game data. A choice or a number goes back through `changeProfile`, which applies it to
 * the profile that it is given. A slot that cannot be parsed shows its stored YAML and a note in
 * place of the controls.
 */
import { byId, make } from '../../../../shared/dom/elements';
import { fillSelect } from '../../../../shared/dom/select';
import { setText } from '../../../../shared/dom/status_text';
import { gameData } from '../../gamedata/game_data';
import { uniqueCatalogue } from '../../trueforge/quick_access/catalogue';
import { writeYaml, type YamlRecord } from '../../yaml/yaml_document';
import { numberField, onNumber, type Row, showRows, showValue } from '../controls';
import { changeProfile, type ProfilePanel, redrawProfilePanels, saying } from '../profile_panels';
import {
  profileDataApplyBlackMarketItems,
  profileDataGetBlackMarketItemsArray,
  profileDataParseBlackMarketRow,
} from './black_market';

const MOST_CHOICES = 80;
const NO_CATALOGUE = 'Load the game data first: they name the legendary items.';
const NOT_UNDERSTOOD =
  'The editor does not understand this slot and leaves it alone. Use the YAML box above.';

const legendaries = () => uniqueCatalogue(gameData()).legendaryOptions;

function apply(
  slot: number,
  change: Parameters<typeof profileDataApplyBlackMarketItems>[3],
  news: string,
): void {
  changeProfile('profile-blackmarket-status', (profile) =>
    saying(profileDataApplyBlackMarketItems(profile, slot, legendaries(), change), news),
  );
}

function field(text: string, control: HTMLElement): HTMLElement {
  return make('div', { class: 'field' }, make('label', { for: control.id, text }), control);
}

function slotRow([slot]: [number, YamlRecord]): Row<[number, YamlRecord]> {
  const id = `profile-blackmarket-${slot}`;
  const search = make('input', {
    id: `${id}-search`,
    type: 'search',
    autocomplete: 'off',
    spellcheck: 'false',
  });
  const picker = make('select', { id: `${id}-item` });
  const stage = numberField(`${id}-stage`);
  const stageField = field('Game stage', stage);
  const controls = make(
    'div',
    { class: 'profile-market-slot' },
    field('Search', search),
    field('Item', picker),
    stageField,
  );
  const note = make('p', { class: 'muted' });
  const stored = make('pre', { 'data-i18n-skip': true });
  const title = `Slot ${slot + 1}`;
  // Searching changes nothing in the profile; `show` reads the words anew at the next drawing and
  // fills the picker from them.
  search.addEventListener('input', redrawProfilePanels);
  picker.addEventListener('change', () => {
    // Looks the value up in the present catalogue, so an option that the game data no longer has
    // writes nothing.
    const item = legendaries().find(({ value }) => value === picker.value);
    if (item) apply(slot, { item }, `Slot ${slot + 1}: ${item.label}`);
  });
  onNumber(stage, (value) => apply(slot, { stage: value }, `Slot ${slot + 1}: game stage ${value}`));
  return {
    element: make(
      'div',
      { class: 'profile-box', role: 'group', 'aria-label': title },
      make('h3', { text: title }),
      controls,
      note,
      stored,
    ),
    show([, row]) {
      // Without game data the list of items is empty and no row can be understood, which is why
      // the note has a text of its own for that case.
      const understood = profileDataParseBlackMarketRow(row, legendaries());
      controls.hidden = !understood;
      note.hidden = stored.hidden = Boolean(understood);
      setText(note, legendaries().length ? NOT_UNDERSTOOD : NO_CATALOGUE);
      setText(stored, writeYaml(row).trim());
      if (!understood) return;
      // Words may stand in any order, but each must occur. An empty search gives no words, so
      // every item matches. The search is put in lower case here, so `searchText` has to be in
      // lower case too.
      const words = search.value.toLowerCase().match(/\S+/g) ?? [];
      const found = legendaries().filter(({ searchText }) =>
        words.every((word) => searchText.includes(word)),
      );
      // The item now sold goes first, so neither the search nor the cut can remove the option that
      // the picker must select. With 200 matches that do not include it, the list is that item and
      // the first 79 matches.
      const offered = [...new Set([understood.item, ...found])].slice(0, MOST_CHOICES);
      fillSelect(
        picker,
        offered.map(({ value, label }) => ({ value, label, data: true })),
        understood.item.value,
      );
      stageField.hidden = !understood.stageKey;
      if (understood.stageKey) showValue(stage, row[understood.stageKey]);
    },
  };
}

/** The panel "Black market". */
export const blackMarketPanel: ProfilePanel = {
  contentId: 'profile-blackmarket-inner',
  overlayId: 'blackMarketOverlay',
  draw(profile) {
    const rows = profileDataGetBlackMarketItemsArray(profile);
    byId('profile-blackmarket-none').hidden = rows.length > 0;
    // Rows are keyed by slot number, not by item, so a slot keeps its search text and focus when
    // its item changes.
    showRows(byId('profile-blackmarket-slots'), [...rows.entries()], ([slot]) => String(slot), slotRow);
  },
};
