import { phoneBridgeOf } from '../../bridges/phone_bridge';
import { phoneHost } from '../../bridges/phone_host/phone_host';
import { addressOf } from '../../shared/addresses';
import { all, byId, make } from '../../shared/dom/elements';
import { focusOn } from '../../shared/dom/focus';
import { onEnter } from '../../shared/dom/press';
import { writeStoredText } from '../../shared/platform/storage';
import { publish } from '../../shared/publish';
import { lossesNow } from '../shell/page_losses';
import { closeByItself } from '../workspace/workspace';

const ON_PHONE_CLASS = 'on-phone';

/** The welcome, and the announcement of the phone app. */
const DISMISSED_KEYS = ['qelt.bootWelcome.dismissed.v2', 'qelt.mobileAnnounce.dismissed.v2'];

/** Makes the phone around this page its host, unless it has one. Comes before everything that asks a host. */
export function adoptPhoneHost(): void {
  if (window.qelt || window.parent === window) return;
  const phone = phoneBridgeOf(window.parent);
  if (!phone) throw new Error('Open Windows tools from the phone controller.');
  publish({ qelt: phoneHost(phone, `https://${addressOf('libraryHost')}/portal`), lossesNow });
  for (const key of DISMISSED_KEYS) writeStoredText(key, '1');
  document.documentElement.classList.add(ON_PHONE_CLASS);
}

const isOnPhone = () => document.documentElement.classList.contains(ON_PHONE_CLASS);

/** On a phone, what answers the user would often lie outside the small screen. */
export function keepAnswersInSight(): void {
  if (!isOnPhone()) return;
  fitCatalogue();
  const frame = byId<HTMLIFrameElement>('editorFrame');
  frame.addEventListener('load', () => {
    // The editor's questions stand in the middle of its frame, which may be scrolled half away.
    frame.contentDocument?.addEventListener('focusin', ({ target }) => {
      if ((target as Element).closest('dialog')) frame.scrollIntoView({ block: 'nearest' });
    });
  });
}

/** Filters and keyboard hide what a search finds. */
function fitCatalogue(): void {
  const filters = document.querySelector('.bl4-filters')!;
  const fold = make('details', { class: 'phone-filters' }, make('summary', { text: 'Filters' }));
  filters.replaceWith(fold);
  fold.append(filters);
  const showFound = () => {
    focusOn(byId('bl4Count'));
    byId('bl4Count').scrollIntoView({ block: 'start' });
  };
  onEnter(byId('bl4SearchInput'), showFound);
  byId('bl4SearchBtn').addEventListener('click', showFound);
}

/** On a phone the header keeps only the finder; all else goes into a menu. */
export function foldHeaderOnPhone(): void {
  const actions = document.querySelector('.header-main-actions');
  if (!actions || !isOnPhone()) return;
  const folded = [...all(':scope > :not(.app-finder)', actions), ...all('.support-panel')];
  const menu = make(
    'details',
    { class: 'phone-desktop-options' },
    make('summary', { text: 'Tools & settings' }),
    make('div', { class: 'phone-desktop-options-body' }, ...folded),
  );
  actions.append(menu);
  closeByItself(menu);
}
