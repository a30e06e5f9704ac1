/** What an item's picture shows of it. */
interface PicturedItem {
  name: string;
  type: string;
  rarity: string;
}

export const RARITY_COLORS: Record<string, string> = {
  Common: '#c9ced6',
  Uncommon: '#58c46b',
  Rare: '#4f8fe8',
  Epic: '#a86be0',
  Legendary: '#f0a030',
  Pearlescent: '#6fe0e0',
};

/** A picture of an item as an address that needs no server. */
export function itemPicture({ name, type, rarity }: PicturedItem): string {
  const text = (value: string) => value.replace(/[<&]/g, '');
  const svg =
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 200"><rect width="320" height="200" fill="#1d212b"/>` +
    `<rect width="320" height="8" fill="${RARITY_COLORS[rarity] ?? RARITY_COLORS.Common}"/>` +
    `<g fill="#e8eaf0" font-family="sans-serif" text-anchor="middle"><text x="160" y="96" font-size="24">${text(name)}</text>` +
    `<text x="160" y="130" font-size="16" fill="#a3abbd">${text(rarity)} ${text(type)}</text></g></svg>`;
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
