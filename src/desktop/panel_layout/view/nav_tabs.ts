import { type BrowserStore, createBrowserStore } from '../../../shared/browser_store';
import { all, byId, make } from '../../../shared/dom/elements';
import { readStored, writeStored, writeStoredText } from '../../../shared/platform/storage';
import { switchTab } from '../../shell/tabs';
import { moveNavTab, type NavTabsState, readNavTabs, setNavTabHidden, WIP_NAV_TABS } from './nav_tabs_model';

const TABS_KEY = 'qelt.navTabs.v2';
const OLDER_TABS_KEY = 'qelt.navTabs.v1';
const UNLOCKED_KEY = 'qelt.navTabs.wipUnlocked.v4';
const OLDER_UNLOCKED_KEYS = [1, 2, 3].map((version) => `qelt.navTabs.wipUnlocked.v${version}`);

let store: BrowserStore<NavTabsState>;

/** Each tab's button in the bar, and its row in the View menu. */
const controls = new Map<string, { button: HTMLElement; row: HTMLElement }>();

/** Orders the tab bar as the user left it, and lets them change that in the bar and in the View menu. */
export function wireNavTabs(): void {
  for (const button of all('.tab-bar [data-tab]')) {
    const id = button.dataset.tab!;
    controls.set(id, { button, row: makeRow(id, button.textContent.trim()) });
    dragToReorder(button, id);
  }
  const read = (current: unknown) => {
    const [older, unlocked] = [OLDER_TABS_KEY, UNLOCKED_KEY].map((key) =>
      readStored<unknown>(key, undefined),
    );
    return readNavTabs([...controls.keys()], { current, older, unlocked });
  };
  store = createBrowserStore({ key: TABS_KEY, read });
  applyNavTabsState(store.current());
  store.follow(applyNavTabsState);
}

function changeNavTabs(edit: (tabs: NavTabsState) => NavTabsState): void {
  store.change(edit);
  applyNavTabsState(store.current());
}

function applyNavTabsState(tabs: NavTabsState): void {
  // Moving a control takes the focus from it.
  const focused = document.activeElement;
  tabs.order.forEach((id, index) => {
    const { button, row } = controls.get(id)!;
    const hidden = tabs.hidden.includes(id);
    button.hidden = hidden;
    button.classList.toggle('qelt-nav-tab-hidden', hidden);
    button.parentElement!.append(button);
    row.querySelector('input')!.checked = !hidden;
    const [left, right] = all<HTMLButtonElement>('button', row);
    if (left) left.disabled = index === 0;
    if (right) right.disabled = index === tabs.order.length - 1;
    byId(WIP_NAV_TABS.includes(id) ? 'viewWipTabs' : 'viewMainTabs').append(row);
  });
  if (focused instanceof HTMLElement && focused !== document.activeElement) focused.focus();
}

function showOrHide(id: string, hidden: boolean): void {
  if (WIP_NAV_TABS.includes(id)) {
    const tabs = setNavTabHidden(store.current(), id, hidden);
    writeStored(
      UNLOCKED_KEY,
      WIP_NAV_TABS.filter((each) => !tabs.hidden.includes(each)),
    );
    for (const key of OLDER_UNLOCKED_KEYS) writeStoredText(key, null);
  }
  changeNavTabs((tabs) => setNavTabHidden(tabs, id, hidden));
  const tabs = store.current();
  if (controls.get(id)!.button.matches('.active[hidden]'))
    switchTab(tabs.order.find((other) => !tabs.hidden.includes(other))!);
}

function makeRow(id: string, label: string): HTMLElement {
  const unfinished = WIP_NAV_TABS.includes(id);
  const box = make('input', {
    type: 'checkbox',
    title: unfinished ? 'Show development tab in the main bar' : 'Show / hide tab',
  });
  box.addEventListener('change', () => showOrHide(id, !box.checked));
  const name = make('span', { class: 'qelt-view-tab-name' }, label, unfinished && ' (WIP)');
  const row = make(
    'div',
    { class: 'qelt-view-tab-row', data: { tabId: id } },
    make('label', { class: 'check' }, box, name),
  );
  if (unfinished) return row;
  const mover = (text: string, title: string, step: number) => {
    const button = make('button', { type: 'button', text, title, 'aria-label': title });
    button.addEventListener('click', () =>
      changeNavTabs((tabs) => {
        // An unfinished tab that is out of sight is no step.
        const listed = tabs.order.filter(
          (each) => !(WIP_NAV_TABS.includes(each) && tabs.hidden.includes(each)),
        );
        return moveNavTab(tabs, id, listed[listed.indexOf(id) + step]);
      }),
    );
    return button;
  };
  row.append(mover('↑', 'Move tab left', -1), mover('↓', 'Move tab right', 1));
  dragToReorder(row, id);
  return row;
}

/** Buttons and rows can be dropped on each other, in any mix. */
function dragToReorder(control: HTMLElement, id: string): void {
  const mark = (name: string, on: boolean) => control.classList.toggle(`qelt-nav-${name}`, on);
  control.draggable = true;
  control.addEventListener('dragstart', ({ dataTransfer }) => {
    mark('dragging', true);
    if (!dataTransfer) return;
    dataTransfer.setData('text/plain', id);
    dataTransfer.effectAllowed = 'move';
  });
  control.addEventListener('dragend', () => mark('dragging', false));
  control.addEventListener('dragover', (event) => {
    event.preventDefault();
    mark('drag-over', true);
  });
  control.addEventListener('dragleave', () => mark('drag-over', false));
  control.addEventListener('drop', (event) => {
    event.preventDefault();
    mark('drag-over', false);
    const dropped = event.dataTransfer?.getData('text/plain') ?? '';
    changeNavTabs((tabs) => moveNavTab(tabs, dropped, id));
  });
}
