/** The Modded builder's simple view: the card of one root, chosen by type and maker. */
import { byId, make } from '../../../../../shared/dom/elements';
import { fillSelect } from '../../../../../shared/dom/select';
import { setText } from '../../../../../shared/dom/status_text';
import { gameData, onGameData } from '../../../gamedata/game_data';
import { indexOf } from '../../../gamedata/index';
import { applicationMode } from '../../../gamedata/load/modes';
import type { RootDefinition } from '../../../gamedata/record';
import { openRootCard, rootCard } from '../../cards/root_card';
import { mayReplaceItem } from '../../handoff/unkept_items';
import { moddedBuilder, onPicksChanged, picksChanged } from '../../instances';
import { endItems } from '../../output/item_fields';
import { linesOf } from '../editing';
import { CLASS_MOD, itemChoices, secondaryValues } from './item_types';

export const typeSelect = () => byId<HTMLSelectElement>('mi_simpleTypeSelect');
export const makerSelect = () => byId<HTMLSelectElement>('mi_simpleManufacturerSelect');

/** Stands above a turret's card, for example: the selects don't offer its type. */
const UNLISTED = 'Items of this kind are listed in Advanced Mode only.';

let chosenKey = '';

/** The root of the item that is being built; in advanced mode, of the one that was changed last. */
export function chosenRoot(): RootDefinition | undefined {
  const data = gameData();
  return data && chosenKey ? indexOf(data).root(chosenKey) : undefined;
}

/** Gives the second select the choices for the type that the first one shows. */
function showMakers(chosen: string): void {
  const typeKey = typeSelect().value;
  const [label, prompt] =
    typeKey === CLASS_MOD ? ['Class', '— Class —'] : ['Manufacturer', '— Manufacturer —'];
  const makers = secondaryValues(gameData(), typeKey).map((value) => ({ value, label: value, data: true }));
  setText(byId('mi_simpleSecondaryLabel'), label);
  fillSelect(makerSelect(), [{ value: '', label: prompt, ui: true }, ...makers], chosen);
  makerSelect().disabled = !typeKey;
}

const choiceOf = (rootKey: string) => itemChoices(gameData()).find(({ root }) => root.key === rootKey);

/** Lets the selects name a root. They stay empty for one that they don't offer, which a pasted item may have. */
function choose(rootKey: string): void {
  chosenKey = rootKey;
  const choice = choiceOf(rootKey);
  typeSelect().value = choice?.typeKey ?? '';
  showMakers(choice?.secondary ?? '');
}

/** Draws the chosen root's card, or what to do to get one. In advanced mode the list of roots stands there. */
export function displayModdedSimpleBuilder(): void {
  const data = gameData();
  if (applicationMode() !== 'simple' || !data?.rootDefinitions.length) return;
  const root = chosenRoot();
  const card = root && rootCard(moddedBuilder, data, root);
  if (card) openRootCard(card);
  byId('mi_rootsContent').replaceChildren(
    make('p', {
      id: 'mi_simpleBuilderPlaceholder',
      class: 'builder-empty',
      text: 'Select type and manufacturer above to open part slots.',
      hidden: Boolean(card),
    }),
    make(
      'div',
      { id: 'mi_simpleBuilderHost', class: 'builder-stack', hidden: !card },
      root && !choiceOf(root.key) && make('p', { class: 'muted', text: UNLISTED }),
      card,
    ),
  );
}

/** The builder holds one item: turning to another root, or to none, drops what was picked. */
function dropPicked(): void {
  if (!moddedBuilder.selectedParts.size) return;
  endItems(moddedBuilder);
  picksChanged(moddedBuilder);
}

/** Turns to a root. If the builder has parts on it, they stay. */
export function applyMiSimpleBuilderFromRootKey(rootKey: string): void {
  const data = gameData();
  const root = data && indexOf(data).root(rootKey.trim());
  if (!root || root.key === chosenKey) return;
  choose(root.key);
  if (!linesOf(root.key).length) dropPicked();
  displayModdedSimpleBuilder();
}

/** Returns to no type and no root. The caller sees to the picks. */
export function clearMiSimpleBuilderToPlaceholder(): void {
  choose('');
  displayModdedSimpleBuilder();
}

async function followSelects(): Promise<void> {
  const [type, maker] = [typeSelect().value, makerSelect().value];
  const choice = itemChoices(gameData()).find(
    ({ typeKey, secondary }) => typeKey === type && secondary === maker,
  );
  const wanted = choice?.root.key ?? '';
  const dropsItem = moddedBuilder.selectedParts.size > 0 && !linesOf(wanted).length;
  if (dropsItem && !(await mayReplaceItem(moddedBuilder))) return choose(chosenKey);
  chosenKey = wanted;
  if (!linesOf(chosenKey).length) dropPicked();
  displayModdedSimpleBuilder();
}

/** Binds the two selects. `chosen` hears when a choice is made or taken back. */
export function wireSimpleBuilder(chosen: () => void): void {
  const follow = () => void followSelects().then(chosen);
  typeSelect().addEventListener('change', () => {
    showMakers('');
    follow();
  });
  makerSelect().addEventListener('change', follow);
  onGameData(() => showMakers(makerSelect().value));
  onPicksChanged((instance, rootKey) => {
    if (instance === moddedBuilder && rootKey && rootKey !== chosenKey) choose(rootKey);
  });
}
