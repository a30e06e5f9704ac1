import { type AfkLobbyConfig, USUAL_DELIVERY } from '../../src/shared/game/afk_lobby';
import { CAPS, CURRENCIES, type Player } from './players';

/** The item codes of one of the lobby's lists. */
export const codesOf = (list: unknown) =>
  String(list ?? '')
    .split(/\s+/)
    .filter(Boolean);

/** How many items each guest of a lobby gets. */
export function lootCount({ guaranteed_codes, codes, loot_mode, random_count }: AfkLobbyConfig): number {
  const [guaranteed, pool] = [codesOf(guaranteed_codes).length, codesOf(codes).length];
  if (loot_mode !== 'random70') return guaranteed + pool;
  return Math.max(guaranteed, Math.min(guaranteed + pool, random_count || USUAL_DELIVERY));
}

/** Gives a player what a lobby's settings ask for. Levels are targets, money is added; no amount means the most. */
export function serveGuest(player: Player, config: AfkLobbyConfig): void {
  if (config.level) player.level = Math.max(player.level, config.level_amount ?? CAPS.level);
  if (config.spec)
    player.specialization = Math.max(player.specialization, config.spec_amount ?? CAPS.specialization);
  if (config.vault_levels)
    for (const card of player.vaultCards)
      card.rank = Math.max(card.rank, config.vault_levels_amount ?? CAPS.cardRank);
  for (const [kind, currency] of Object.entries(CURRENCIES)) {
    const boost = kind === 'cash' || kind === 'eridium' ? kind : 'keys';
    const added = config[boost] ? (config[`${boost}_amount`] ?? CAPS.money) : 0;
    player.currencies[currency] = Math.min(CAPS.money, (player.currencies[currency] ?? 0) + added);
  }
  if (config.loot) for (const serial of drawLoot(config)) player.backpack.push({ serial });
}

function drawLoot(config: AfkLobbyConfig): string[] {
  const pool = codesOf(config.codes);
  const from = config.loot_mode === 'random70' ? Math.floor(Math.random() * pool.length) : 0;
  return [...codesOf(config.guaranteed_codes), ...pool.slice(from), ...pool.slice(0, from)].slice(
    0,
    lootCount(config),
  );
}
