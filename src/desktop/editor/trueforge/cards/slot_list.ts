/** The slots of a root card as tables of part cards, under a line that says what the item still lacks and what does not fit. */
import { make } from '../../../../shared/dom/elements';
import { reconcile } from '../../../../shared/dom/list';
import { normalizeDepTableName } from '../../gamedata/lookup/slot_name';
import type { RootDefinition } from '../../gamedata/record';
import { remembered } from '../../gamedata/remembered';
import { togglePartSelection } from '../builder/picking';
import type { TrueforgeInstance } from '../instances';
import { getMiPartTypeDisplayLabel, getMiPartTypeLabel } from '../names/slot_titles';
import { buildProgress } from './build_progress';
import { type SlotModel, shownTables } from './slot_model';
import { SlotTable } from './slot_table';

/** The body of a root card: made when the card is first opened, and shown the item again after each change. */
export interface SlotsView {
  readonly elements: readonly HTMLElement[];
  show(model: SlotModel): void;
}

/** Makes the list of slots for one card. */
export function slotList(instance: TrueforgeInstance, root: RootDefinition): SlotsView {
  const progress = make('div', { class: 'still-needed', role: 'status' });
  const list = make('div', { class: 'dep-tables' });
  const tables = new Map<string, SlotTable>();
  const tableOf = (name: string) =>
    remembered(
      tables,
      name,
      () => new SlotTable(name, (key) => togglePartSelection(instance, root.key, key, name)),
    );

  function show(model: SlotModel): void {
    const { needed, misfits } = buildProgress(model);
    const names = shownTables(model, needed);
    reconcile(list, names, {
      key: (name) => name,
      create: (name) => tableOf(name).element,
      update: (_, name) => {
        const slot = normalizeDepTableName(name);
        tableOf(name).show(model, needed.get(slot) ?? 0, misfits.get(slot));
      },
    });
    const link = (slot: string, count: number, kind: string) =>
      slotLink(
        slot,
        count,
        kind,
        tables.get(names.find((name) => normalizeDepTableName(name) === slot) ?? ''),
      );
    const titled = (text: string, links: HTMLElement[]) =>
      links.length ? [make('b', { text }), ...links] : [];
    const todo = [
      ...titled(
        'Does not fit:',
        [...misfits.keys()].map((slot) => link(slot, 1, 'is-misfit')),
      ),
      ...titled(
        'Still needed:',
        [...needed].map(([slot, missing]) => link(slot, missing, 'is-missing')),
      ),
    ];
    progress.classList.toggle('ok', !todo.length);
    progress.replaceChildren(
      ...(todo.length ? todo : [make('b', { text: 'Every required slot is filled.' })]),
    );
  }
  return { elements: [progress, list], show };
}

function slotLink(slot: string, count: number, kind: string, table: SlotTable | undefined): HTMLElement {
  // Players know a composition as the item's rarity.
  const name = slot === 'inv_comp' ? getMiPartTypeDisplayLabel(slot) : [getMiPartTypeLabel(slot)];
  const link = make('button', { type: 'button', class: kind }, ...name, count > 1 && ` ×${count}`);
  link.addEventListener('click', () => {
    table?.element.scrollIntoView({ block: 'start' });
    table?.element.querySelector<HTMLElement>('.dep-item')?.focus({ preventScroll: true });
  });
  return link;
}
