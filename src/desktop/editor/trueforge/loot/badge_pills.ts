import { make } from '../../../../shared/dom/elements';
import type { InvCompBadge } from './badges';

/** Badges as a row of pills; null without any. */
export function renderBadgePills(badges: readonly InvCompBadge[]): HTMLElement | null {
  return badges.length ? make('span', { class: 'loot-badges' }, ...badges.map(pillOf)) : null;
}

function pillOf({ state, text, subtextLines = [], tooltip }: InvCompBadge): HTMLElement {
  return make(
    'span',
    { class: 'loot-badge', title: tooltip, data: { state } },
    make('span', { text }),
    ...subtextLines.map((line) => make('small', { text: line, 'data-i18n-skip': true })),
  );
}
