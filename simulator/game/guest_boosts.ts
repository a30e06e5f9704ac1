/*
 * Applies a lobby's settings to one guest by changing the player in place. Serving raises ranks
 * and money first, then unlocks, and last puts the drawn loot into the backpack. The draw is cut
 * to the same count that lootCount reports, so the two agree. The decision to send a guest away is
 * separate and changes nothing.
 */
import { updateSerialLevel } from '../../src/desktop/editor/serial/level';
import { type AfkLobbyConfig, USUAL_DELIVERY } from '../../src/shared/game/afk_lobby';
import { CHALLENGES } from './challenge_catalogue';
import { CAPS, CURRENCIES, maxSdus, type Player, unlockRank } from './players';

/** The item codes of one of the lobby's lists. */
export const codesOf = (list: unknown) =>
  String(list ?? '')
    .split(/\s+/)
    .filter(Boolean);

/** How many items each guest of a lobby gets. */
export function lootCount({ guaranteed_codes, codes, loot_mode, random_count }: AfkLobbyConfig): number {
  const [guaranteed, pool] = [codesOf(guaranteed_codes).length, codesOf(codes).length];
  if (loot_mode !== 'random70') return guaranteed + pool;
  // Guaranteed codes set the lower bound, the whole stock the upper one. With 3 guaranteed, 10 in
  // the pool and a count of 5, the result is 5; a count of 2 still gives 3. A count of 0 falls
  // back to the usual one.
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
    // All vault card tokens share the one "keys" setting, so its amount is added to each of them.
    const boost = kind === 'cash' || kind === 'eridium' ? kind : 'keys';
    // An amount of 0 adds nothing; only a missing one means the most.
    const added = config[boost] ? (config[`${boost}_amount`] ?? CAPS.money) : 0;
    player.currencies[currency] = Math.min(CAPS.money, (player.currencies[currency] ?? 0) + added);
  }
  unlock(player, config);
  if (config.loot)
    for (const code of drawLoot(config)) player.backpack.push({ serial: atLevel(code, config) });
}

/**
 * Each step only raises or adds, so serving a guest twice takes nothing back.
 */
function unlock(player: Player, config: AfkLobbyConfig): void {
  if (config.sdu) maxSdus(player);
  if (config.challenges) for (const { id } of CHALLENGES) player.unlocks.challenges.add(id);
  if (config.uvhm) unlockRank(player, 'uvhm', CAPS.uvhm);
  if (config.mayhem) unlockRank(player, 'mayhem', config.mayhem_amount ?? CAPS.mayhem);
  if (config.cosmetics) player.unlocks.customs = true;
}

const atLevel = (code: string, { serial_override_level, serial_level = CAPS.itemLevel }: AfkLobbyConfig) =>
  serial_override_level ? updateSerialLevel(code, serial_level) : code;

/** Whether a lobby sends this guest away once served. Letter case does not count in the protected names. */
export function isSentAway({ name }: Player, { auto_kick, kick_exempt_names = '' }: AfkLobbyConfig): boolean {
  // One name per line; blanks around it are dropped.
  const spared = kick_exempt_names.split('\n').map((line) => line.trim().toLowerCase());
  return auto_kick === true && !spared.includes(name.toLowerCase());
}

/**
 * Random mode starts the pool at a random place and wraps around: A B C D from 2 becomes C D A B.
 * Guaranteed codes stand first, so the cut can't drop them.
 */
function drawLoot(config: AfkLobbyConfig): string[] {
  const pool = codesOf(config.codes);
  const from = config.loot_mode === 'random70' ? Math.floor(Math.random() * pool.length) : 0;
  return [...codesOf(config.guaranteed_codes), ...pool.slice(from), ...pool.slice(0, from)].slice(
    0,
    lootCount(config),
  );
}
