import { addressOf } from '../../../shared/addresses';
import { byId } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { focusOn } from '../../../shared/dom/focus';
import { readStoredText, writeStoredText } from '../../../shared/platform/storage';
import { openLink } from '../../shell/links';
import { workspace } from '../../workspace/workspace';
import { makeQr, showQr } from './qr_picture';

const MOBILE_ANNOUNCE_DISMISS_KEY = 'qelt.mobileAnnounce.dismissed.v2';
const BOOST_MOBILE_NOTICE_KEY = 'qelt.boostMobileNotice.dismissed.v1';

/** Counts the closings, so that an opening which waited for its QR code doesn't come after one. */
let closings = 0;

const overlay = () => byId('mobileAnnounceModal');
const dontShow = () => byId<HTMLInputElement>('mobileAnnounceDontShow');
const isOpen = () => !overlay().classList.contains('hidden');
const isMobileAnnounceDismissed = () => readStoredText(MOBILE_ANNOUNCE_DISMISS_KEY) === '1';

/** Binds the two places that tell of the phone app: the announcement and the notice beside the boosts. */
export function wireMobileAnnouncement(): void {
  const show = () => showMobileAnnounceModal({ force: true });
  listen('click', {
    mobileAnnounceOpenBtn: show,
    mobileAnnounceOpenApkBtn: () => openLink(addressOf('mobileInstall')),
    mobileAnnounceOpenGatewayBtn: openMobileGatewayPanel,
    mobileAnnounceDismissBtn: dismissMobileAnnounceModal,
    boostMobileAnnounceBtn: show,
    boostMobileGatewayBtn: openMobileGatewayPanel,
    boostMobileNoticeDismiss: dismissBoostMobileNotice,
  });
  overlay().addEventListener('keydown', ({ key }) => key === 'Escape' && dismissMobileAnnounceModal());
  byId('boostMobileNotice').classList.toggle('hidden', readStoredText(BOOST_MOBILE_NOTICE_KEY) === '1');
}

/** Shows the announcement; unless it is forced, only to a user who hasn't turned it off. */
export async function showMobileAnnounceModal({ force = false } = {}): Promise<void> {
  if (!force && isMobileAnnounceDismissed()) return;
  const before = closings;
  const picture = await makeQr(addressOf('mobileInstall'), {
    shown: 'Scan to open the Varnokit Mobile install page',
    missing: 'QR unavailable in this build',
    failed: 'Could not render install QR',
  });
  if (before !== closings) return;
  showQr(byId('mobileAnnounceQr'), picture);
  dontShow().checked = isMobileAnnounceDismissed();
  overlay().classList.remove('hidden');
  focusOn(byId('mobileAnnounceDismissBtn'));
}

/** Hides the announcement without storing its box. */
export function hideMobileAnnounceModal(): void {
  closings++;
  overlay().classList.add('hidden');
}

function dismissMobileAnnounceModal(): void {
  writeStoredText(MOBILE_ANNOUNCE_DISMISS_KEY, dontShow().checked ? '1' : null);
  hideMobileAnnounceModal();
}

function openMobileGatewayPanel(): void {
  if (isOpen()) dismissMobileAnnounceModal();
  workspace.open('mobile-gateway');
}

function dismissBoostMobileNotice(): void {
  writeStoredText(BOOST_MOBILE_NOTICE_KEY, '1');
  byId('boostMobileNotice').classList.add('hidden');
}
