import type { ItemDescription } from '../sample_data/item_description';
import { CARD_WIDTH, cardLayout, GROUND, type Label, MARGIN } from './card_layout';

/** A font is this much larger than its capitals. */
const FONT_SCALE = 1.45;

function labelMarkup({ text, top, size, color, right }: Label): string {
  const place = right ? `x='${CARD_WIDTH - MARGIN}' text-anchor='end'` : `x='${MARGIN}'`;
  const font = `font-size='${Math.round(size * FONT_SCALE)}' fill='${color}'`;
  return `<text ${place} y='${top + size}' ${font}>${text.replace(/[<&]/g, '')}</text>`;
}

/** The catalogue's picture of an item, as an address that needs no server. */
export function itemPicture(item: ItemDescription): string {
  const { height, bands, labels } = cardLayout(item);
  const stripes = [{ top: 0, height, color: GROUND, opacity: 1 }, ...bands].map(
    (band) =>
      `<rect y='${band.top}' width='100%' height='${band.height}' fill='${band.color}' opacity='${band.opacity}'/>`,
  );
  const frame = `xmlns='http://www.w3.org/2000/svg' viewBox='0 0 ${CARD_WIDTH} ${height}' font-family='sans-serif'`;
  const svg = `<svg ${frame}>${stripes.join('')}${labels.map(labelMarkup).join('')}</svg>`;
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
