import { byId } from '../../../shared/dom/elements';
import { openModal, wireModal } from '../shell/modal';
import { wireEasterEggs } from './easter_eggs';
import { restoreActiveBackground } from './secret_backgrounds';
import { loadVisitorStats } from './visitor_stats';

/** The counter is asked when the page's own requests are on their way. */
const COUNTER_DELAY = 200;

/** Binds the credits and what hides in them. */
export function wireCredits(): void {
  wireModal(byId('creditsModal'));
  byId('showCreditsBtn').addEventListener('click', showCredits);
  wireEasterEggs();
  restoreActiveBackground();
  setTimeout(loadVisitorStats, COUNTER_DELAY);
}

function showCredits(): void {
  openModal(byId('creditsModal'));
  void loadVisitorStats();
}
