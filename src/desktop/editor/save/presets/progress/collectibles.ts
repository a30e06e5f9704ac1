import { isRecord } from '../../../yaml/yaml_document';
import { ensureRecord, numberAt, setAt } from '../../../yaml/yaml_paths';
import { done } from '../outcomes';
import type { SaveEdit } from '../save_document';
import { allAt, type Counters, raise } from './counters';
import { COLLECTIBLE_POINTS, updateSDUPoints } from './storage';

const COLLECTED = ['stats', 'openworld', 'collectibles'];
const BASIC_CATEGORIES = [...Object.keys(COLLECTIBLE_POINTS), 'vaultdoor', 'vaultlock', 'shrines'];
const VAULT_POWERS = ['vaultpower_grasslands', 'vaultpower_shatteredlands', 'vaultpower_mountains'];
/** One bit for each of the eighteen logs. */
const ALL_ERIDIUM_LOGS = 2 ** 18 - 1;
const NO_TEMPLATE =
  '⚠️ The editor has no list of the collectibles. Only the eridium logs were marked as found.';

const ERIDIUM_LOGS = ['state', 'seen_eridium_logs'];

/** Adds what the template knows to what is collected. Without a template, missing categories are only made. */
export const completeAllCollectibles =
  (template: unknown): SaveEdit =>
  (save) => {
    const collected = ensureRecord(save, COLLECTED);
    const isKnown = isRecord(template) && Object.keys(template).length > 0;
    if (isKnown) raise(collected, template as Counters);
    else for (const name of BASIC_CATEGORIES) collected[name] ||= {};
    setAt(save, ERIDIUM_LOGS, (numberAt(save, ERIDIUM_LOGS) ?? 0) | ALL_ERIDIUM_LOGS);
    updateSDUPoints(save);
    return {
      ...done(
        'Completing all collectibles...',
        '✅ All collectibles completed!',
        'seen_eridium_logs',
        'collectibles',
      ),
      warning: isKnown ? undefined : NO_TEMPLATE,
    };
  };

/** Forgets what was collected; the logs and the points that it earned stay. */
export const resetCollectibles: SaveEdit = (save) => {
  setAt(save, COLLECTED, {});
  return done(
    'Resetting all collectibles...',
    '✅ All collectibles reset!',
    'collectibles',
    'stats.openworld',
  );
};

export const unlockVaultPowers: SaveEdit = (save) => {
  raise(ensureRecord(save, COLLECTED), allAt(1, VAULT_POWERS));
  return done(
    'Unlocking all vault powers...',
    '✅ All vault powers unlocked!',
    'vaultpower_grasslands',
    'collectibles',
  );
};

export const resetVaultPowers: SaveEdit = (save) => {
  const collected = ensureRecord(save, COLLECTED);
  for (const power of VAULT_POWERS) delete collected[power];
  return done('Resetting vault powers...', '✅ Vault powers reset!', 'vaultpower', 'collectibles');
};
