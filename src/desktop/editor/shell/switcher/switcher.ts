import { all, byId } from '../../../../shared/dom/elements';
import { listen } from '../../../../shared/dom/events';
import { setText } from '../../../../shared/dom/status_text';
import { fieldsOf } from '../../../../shared/loose_data';
import { readStored, writeStored } from '../../../../shared/platform/storage';
import { switchTab } from '../tabs';
import { makeDraggable } from './dragging';
import { clampPanel, isAtLowerEdge, type Place } from './geometry';
import { promptClearCurrentTab, startupTab, startWithShownTab } from './main_tabs';

const PREFS_KEY = 'floatingTabHandlePrefs';
const COMPACT = '(max-width: 768px)';
const CROWDED = '(max-width: 1200px)';
const PLACED = 'floating-tab-handle--custom-pos';

/** Where the user has put the panel; without a place it rests on the window's lower edge. */
let place: Place | undefined;

const shell = () => byId('floating-tab-handle-shell');
const panel = () => byId('floating-tab-handle');
const isCompact = () => matchMedia(COMPACT).matches;

function windowSize() {
  const { clientWidth: width, clientHeight: height } = document.documentElement;
  return { width, height };
}

/** Sets up the panel of quick tabs that floats over the page, and opens the user's first tab. */
export function wireSwitcher(): void {
  switchTab(startupTab().id);
  wireLayoutTexts();
  restorePrefs();
  makeDraggable(panel(), moveTo, drop);
  window.addEventListener('resize', () => place && moveTo(place));
  listen('click', {
    'floating-tab-hide': () => minimize(true),
    'floating-tab-restore': () => minimize(false),
    'floating-tab-clear': promptClearCurrentTab,
    'floating-tab-startup-set': () => {
      startWithShownTab();
      showStartupTab();
    },
  });
  for (const button of all('[data-scroll]', panel()))
    button.addEventListener('click', () => scrollToShare(Number(button.dataset.scroll)));
  // The page ends above the panels that rest on the window's edge, and what floats stays above them.
  const edge = byId('lowerEdge');
  new ResizeObserver(() => {
    document.documentElement.style.setProperty('--switcher-room', `${edge.offsetHeight}px`);
  }).observe(edge);
}

/** On a narrow screen the texts are short. */
function wireLayoutTexts(): void {
  const signature = byId<HTMLInputElement>('floating-tab-loot-signature');
  const { placeholder } = signature;
  const show = () => {
    signature.placeholder = isCompact() ? '1–4096' : placeholder;
    panel().classList.toggle('floating-tab-handle--compact-mobile', isCompact());
    showStartupTab();
  };
  matchMedia(COMPACT).addEventListener('change', show);
  show();
}

function showStartupTab(): void {
  const { label, short } = startupTab();
  setText(byId('floating-tab-startup-status'), isCompact() ? short : `Current: ${label}`);
}

function restorePrefs(): void {
  const { hidden, left, top } = fieldsOf(readStored(PREFS_KEY, {}));
  if (typeof left === 'number' && typeof top === 'number') moveTo({ left, top });
  // A narrow window has no room to spare, so there it waits until it is asked for.
  shell().classList.toggle('is-hidden', typeof hidden === 'boolean' ? hidden : matchMedia(CROWDED).matches);
}

function savePrefs(): void {
  writeStored(PREFS_KEY, { hidden: shell().classList.contains('is-hidden'), ...place });
}

function minimize(hidden: boolean): void {
  shell().classList.toggle('is-hidden', hidden);
  byId(hidden ? 'floating-tab-restore' : 'floating-tab-hide').focus();
  savePrefs();
}

function moveTo(wanted: Place): void {
  panel().classList.add(PLACED);
  place = clampPanel(wanted, panel().getBoundingClientRect(), windowSize());
  Object.assign(panel().style, { left: `${place.left}px`, top: `${place.top}px` });
}

/** A floating panel always covers something: let go at the lower edge, it rests there again. */
function drop(): void {
  if (place && isAtLowerEdge(place, panel().getBoundingClientRect(), windowSize())) {
    place = undefined;
    panel().classList.remove(PLACED);
    panel().removeAttribute('style');
  }
  savePrefs();
}

function scrollToShare(share: number): void {
  const { scrollHeight, clientHeight } = document.documentElement;
  window.scrollTo({ top: (scrollHeight - clientHeight) * share, behavior: 'instant' });
}
