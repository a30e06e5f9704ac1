/** The list of item roots in a builder. The game has hundreds, so a section makes its cards when it is first opened. */
import { all, make } from '../../../../shared/dom/elements';
import { gameData, loadedFileNames } from '../../gamedata/game_data';
import { indexOf } from '../../gamedata/index';
import type { GameDataRecord, RootDefinition } from '../../gamedata/record';
import { openRootCard, rootCard } from '../cards/root_card';
import { builderEl, type TrueforgeInstance } from '../instances';
import { applyMiSimpleBuilderFromRootKey, displayModdedSimpleBuilder } from '../modded/simple/simple_builder';
import { type Fold, fold, foldClasses } from './fold';
import { type RootSection, rootSections, rootsInView } from './root_order';
import { clearTypeFilter, rootViewOf } from './type_filter';

/** A list of cards, and the folds that lead to it, the outer one first. */
interface Shelf {
  readonly roots: readonly RootDefinition[];
  readonly folds: readonly Fold[];
}

const shelves = new WeakMap<TrueforgeInstance, readonly Shelf[]>();

const notice = (...lines: (Node | string)[]) => make('div', { class: 'builder-empty loading' }, ...lines);

function withoutData({ relaxedPicker }: TrueforgeInstance, isSimple: boolean): HTMLElement {
  if (!isSimple) return notice('Load a JSON file to view root definitions');
  if (relaxedPicker) return notice('Load Ravor/JSON data to use the builder.');
  return notice(
    make('h3', { text: '🎮 Welcome to Simple Mode!' }),
    make('p', { text: 'Switch to Advanced Mode to load JSON files and access all features.' }),
    make('p', { text: 'In Simple Mode, you can browse and build items once data is loaded.' }),
  );
}

/** Draws a builder's list anew, with all sections closed. */
export function displayRootDefinitions(instance: TrueforgeInstance): void {
  const container = builderEl(instance, 'rootsContent');
  const data = gameData();
  const view = rootViewOf(instance);
  shelves.delete(instance);
  if (!data?.rootDefinitions.length) {
    container.replaceChildren(withoutData(instance, view.isSimple));
    return;
  }
  if (instance.relaxedPicker && view.isSimple) {
    displayModdedSimpleBuilder();
    return;
  }
  const listed = rootSections(data, view).map((section) => drawSection(instance, data, section));
  const sections = [...unlistedPicks(instance, data, listed), ...listed];
  shelves.set(
    instance,
    sections.flatMap((section) => section.shelves),
  );
  if (!sections.length) container.replaceChildren(notice('No root definitions match the filter'));
  else container.replaceChildren(...sections.map(({ element }) => element));
  if (sections.length && !view.isSimple) container.prepend(summary(rootsInView(data, view).length, data));
}

function summary(shown: number, { rootDefinitions }: GameDataRecord): HTMLElement {
  const files = loadedFileNames().length;
  return make(
    'div',
    { class: 'roots-header-controls' },
    make('b', { text: `${shown} of ${rootDefinitions.length} Items Available` }),
    files > 1 && make('span', { class: 'muted', text: `From ${files} file(s)` }),
  );
}

function titledFold(kind: string, title: string, count: number, fill: () => Node[]) {
  const label = [
    make('span', { text: title }),
    ' ',
    make('span', { class: `${kind}-count`, text: `(${count})` }),
  ];
  const made = fold(foldClasses(kind), label, fill);
  return { ...made, element: make('div', { class: `${kind}-section` }, made.header, made.content) };
}

function drawSection(
  instance: TrueforgeInstance,
  data: GameDataRecord,
  { id, title, roots, categories = [] }: RootSection,
) {
  const cardsOf = (listed: readonly RootDefinition[]) => listed.map((root) => rootCard(instance, data, root));
  const groups = categories.map((group) => {
    const made = titledFold('category', group.title, group.roots.length, () => cardsOf(group.roots));
    Object.assign(made.header.dataset, { manufacturer: id, category: group.id });
    made.content.dataset.sectionKey = group.key;
    return { ...made, roots: group.roots };
  });
  const count = (roots ?? groups.flatMap((group) => group.roots)).length;
  const section = titledFold('manufacturer', title, count, () =>
    roots ? cardsOf(roots) : groups.map(({ element }) => element),
  );
  section.header.dataset.manufacturer = id;
  if (roots) section.content.dataset.sectionKey = id;
  return {
    element: section.element,
    shelves: roots
      ? [{ roots, folds: [section] }]
      : groups.map((group) => ({ roots: group.roots, folds: [section, group] })),
  };
}

/** The simple view lists no turrets, for example, but one that is in the builder has its card all the same. */
function unlistedPicks(
  instance: TrueforgeInstance,
  data: GameDataRecord,
  listed: readonly { readonly shelves: readonly Shelf[] }[],
) {
  const known = new Set(listed.flatMap(({ shelves }) => shelves.flatMap(({ roots }) => roots)));
  const picked = [...instance.selectedParts.keys()].flatMap((key) => indexOf(data).root(key) ?? []);
  const roots = rootViewOf(instance).isSimple ? picked.filter((root) => !known.has(root)) : [];
  if (!roots.length) return [];
  const title = 'Listed in Advanced Mode only';
  const section = drawSection(instance, data, { id: 'unlisted', title, roots });
  section.element.classList.add('unlisted');
  return [section];
}

/** Opens the card of a root and the sections around it, past the type filter. Answers the card; null without one. */
export function expandTrueforgeRootsForRootKey(
  instance: TrueforgeInstance,
  rootKey: string,
): HTMLElement | null {
  const key = rootKey.trim();
  const { isSimple, baseType } = rootViewOf(instance);
  const data = gameData();
  const wanted = data && indexOf(data).root(key);
  if (wanted && baseType && wanted.basetype !== baseType) clearTypeFilter(instance);
  const holdsOneCard = instance.relaxedPicker && isSimple;
  if (holdsOneCard) applyMiSimpleBuilderFromRootKey(key);
  const foldsAround = () =>
    shelves.get(instance)?.find(({ roots }) => roots.some((root) => root.key.trim() === key))?.folds;
  if (!holdsOneCard && !foldsAround() && instance.selectedParts.has(key)) renewRootDefinitions(instance);
  const folds = foldsAround() ?? [];
  for (const around of folds) around.open();
  const list = holdsOneCard ? builderEl(instance, 'rootsContent') : folds.at(-1)?.content;
  const card = list && all('.root-item', list).find(({ dataset }) => dataset.rootKey?.trim() === key);
  if (card) openRootCard(card);
  return card ?? null;
}

/** Draws the list for new game data. They may arrive in the middle of a build, so what is open in sight stays open. */
export function renewRootDefinitions(instance: TrueforgeInstance): void {
  const open = all('.root-item.expanded', builderEl(instance, 'rootsContent')).filter(
    (card) => !card.closest('.collapsed'),
  );
  const folds = () => (shelves.get(instance) ?? []).flatMap((shelf) => shelf.folds);
  const nameOf = ({ header }: Fold) => JSON.stringify(header.dataset);
  const openFolds = folds().filter(({ header }) => header.classList.contains('expanded'));
  const names = new Set(openFolds.map(nameOf));
  displayRootDefinitions(instance);
  for (const drawn of folds()) if (names.has(nameOf(drawn))) drawn.open();
  for (const { dataset } of open) expandTrueforgeRootsForRootKey(instance, dataset.rootKey ?? '');
}
