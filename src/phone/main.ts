import { runSteps, type Step } from '../shared/steps';
import { loadConnection, reconnect, wireConnection } from './connection/connect';
import { showConnection } from './connection/connection_view';
import { readSavedConnection } from './connection/saved_connection';
import { applyStatus } from './connection/status';
import { wireTargets } from './connection/targets';
import { readActivity, renderActivity } from './frame/activity';
import { wireAppFinder } from './frame/finder';
import { setLiveEnabled } from './frame/live_controls';
import { showScreen, wireNavigation, wireSupport } from './frame/screens';
import { wireFeedback } from './more/feedback';
import { operations } from './operations';

/** The start of the page, in order. Each feature brings its own step. */
const STEPS: readonly Step[] = [
  ['operations', () => Object.assign(operations, { applyStatus, showConnection, showScreen })],
  ['navigation', wireNavigation],
  ['app finder', wireAppFinder],
  ['connection', wireConnection],
  ['player targets', wireTargets],
  ['feedback', wireFeedback],
  ['activity log', readActivity],
  ['live controls', setLiveEnabled],
  ['saved connection', loadConnection],
  ['activity view', renderActivity],
  ['reconnect', reconnect],
  ['support button', wireSupport],
];

// The secrets of the connection are unsealed first: from then on every step finds them in their place.
readSavedConnection().finally(() => runSteps(STEPS));
