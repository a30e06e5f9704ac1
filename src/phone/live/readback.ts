import type { GameStatus } from '../../bridges/game_contract';
import { cardTexts, valuesOf } from '../../bridges/player_readback';
import { numberText } from '../../i18n/number_text';
import { byId, make } from '../../shared/dom/elements';
import { reconcile } from '../../shared/dom/list';
import { setText } from '../../shared/dom/status_text';
import { NO_READING, watchFreshness } from '../../shared/game/reading_age';
import { currentTarget } from '../connection/targets';
import { after } from '../operations';
import { state } from '../state';
import { readbackOf } from './readback_model';

const isFresh = watchFreshness();
/** What the game reported last. */
let status: GameStatus = {};

/** Shows the selected player's values with every report of the game, and blanks them when they grow old. */
export function wireReadback(): void {
  after('applyStatus', (latest) => {
    status = latest;
    renderMobileReadback();
  });
  setInterval(renderMobileReadback, 1000);
}

function renderMobileReadback(): void {
  const isCurrent = isFresh(status.player_readback?.sampled_at, Date.now());
  const reading = state.online && isCurrent ? readbackOf(currentTarget(), status) : undefined;
  // Screen readers say whose values these are, and not every few seconds how late it is.
  const [player, time] = byId('mobileReadbackStatus').children;
  player!.toggleAttribute('data-i18n-skip', reading !== undefined);
  setText(player, reading?.name ?? NO_READING);
  setText(time, reading ? ` · ${new Date(reading.sampled_at! * 1000).toLocaleTimeString()}` : '');
  reconcile(byId('mobileReadback'), valuesOf(reading, numberText), {
    key: ([label]) => label,
    create: ([label]) => make('div', {}, make('dt', { text: label }), make('dd')),
    update: (row, [, value]) => setText(row.querySelector('dd'), value),
  });
  reconcile(byId('mobileReadbackCards'), cardTexts(reading, numberText), {
    key: (text) => text,
    create: (text) => make('li', { text }),
  });
}
