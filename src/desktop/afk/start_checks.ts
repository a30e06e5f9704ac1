import { numberText } from '../../i18n/number_text';
import { AFK_AMOUNTS, drawsLoot, lacksDeliverySize, type StartCheck } from '../../shared/game/afk_lobby';
import { textOf } from '../../shared/text';

const amountChecks = ({ boost, max, label }: (typeof AFK_AMOUNTS)[number]): StartCheck[] => [
  [
    ({ [`${boost}_amount` as const]: amount }) =>
      !(Number.isInteger(amount) && amount! >= 1 && amount! <= max),
    `${label} must be a whole number from 1 to ${numberText(max)}.`,
  ],
  [
    (config, lobby) => config[boost] && config[`${boost}_amount`] !== max && !lobby.boost_amounts_supported,
    'Install the updated SDK mod and restart Borderlands 4 before using custom AFK boost amounts.',
  ],
];

/** What keeps a lobby from starting, in the order in which the user is told. An old mod would ignore what it doesn't know. */
export const START_CHECKS: readonly StartCheck[] = [
  [
    (config, lobby) => config.god_mode && !lobby.god_mode_supported,
    'Install the updated SDK mod before using AFK God Mode.',
  ],
  [
    (config) => config.loot && !textOf(config.codes) && !textOf(config.guaranteed_codes),
    'Send selected loot is checked, but both loot lists are empty. Add items below or uncheck Send selected loot, then try again. No boosts have started.',
  ],
  ...AFK_AMOUNTS.flatMap(amountChecks),
  [
    (config, lobby) => config.test_host && !lobby.host_test_supported,
    'Install the updated SDK before testing AFK on yourself.',
  ],
  [
    (config, lobby) => config.cleanup_rewards && !lobby.cleanup_rewards_supported,
    'Install the updated SDK before using reward cleanup.',
  ],
  [
    (config, lobby) => config.loot && textOf(config.guaranteed_codes) && !lobby.guaranteed_loot_supported,
    'Install the updated SDK mod and restart Borderlands 4 before using guaranteed items.',
  ],
  [
    (config, lobby) => drawsLoot(config) && !lobby.loot_modes?.includes('random70'),
    'Install the updated SDK mod and restart Borderlands 4 before using random 70 loot.',
  ],
  [
    (config, lobby) => config.loot && config.loot_mode === 'all' && !lobby.bulk_loot_password_required,
    'Install the updated SDK mod and restart Borderlands 4 before using password-protected loot delivery.',
  ],
  [lacksDeliverySize, 'Install the updated SDK mod before changing random delivery size.'],
  [
    (config, lobby) => config.mayhem && !lobby.mayhem_supported,
    'Mayhem requires an updated SDK mod. AFK has not started.',
  ],
  [
    (config, lobby) => config.vault_levels && !lobby.vault_card_levels_supported,
    'Vault card levels require an updated SDK mod. AFK has not started.',
  ],
  [
    (config, lobby) =>
      config.auto_kick && textOf(config.kick_exempt_names) && !lobby.kick_exempt_names_supported,
    'Protected SHiFT names require an updated SDK mod. Auto-kick has not started.',
  ],
  [
    (config, lobby) => config.loot && config.serial_override_level && !lobby.item_level_override_supported,
    'Install the updated SDK mod and restart Borderlands 4 before overriding AFK item levels.',
  ],
];
