import { fieldsOf, listOf } from '../../../shared/loose_data';
import { textOf } from '../../../shared/text';

/** These rule an actor out even inside a longer word. */
const NEVER = /audio|payload|gadget|turret|hologram|friendly|civilian|companion/i;
const NOT_AS_WORDS = new Set(
  `projectile grenade pickup loot door switch vehicle mount climb grapple deco cinematic vfx fx prop placeable
  damageable interactive travel station mission quest player pet dummy test`.split(/\s+/),
);
const NO_FIGHTER = /^(char|ai)_ai$|(^|_)char_npc(_|$)/i;

/** Whether a key is formed like that of a character. */
export const devActorLooksLikeCharacter = (key: string) => /^(char|testchar|ai)_/i.test(key);

/** Those of the names that a wave may hold: bosses and hostile characters, by their names and the catalogue. */
export function filterEnemyActors<Name>(names: readonly Name[], catalog?: unknown): Name[] {
  const { categories, actor_metadata, display_names } = fieldsOf(catalog);
  const characters = new Set(listOf(fieldsOf(categories).Characters));
  const isEnemy = (name: string) => {
    const { is_boss, is_true_boss, reference_display_name } = fieldsOf(fieldsOf(actor_metadata)[name]);
    const text = [name, fieldsOf(display_names)[name], reference_display_name].join(' ').toLowerCase();
    if (!name || NEVER.test(text) || text.split(/[_\s|.-]/).some((word) => NOT_AS_WORDS.has(word)))
      return false;
    if (is_boss === true || is_true_boss === true) return true;
    return characters.has(name) && devActorLooksLikeCharacter(name) && !NO_FIGHTER.test(name);
  };
  return Array.isArray(names) ? names.filter((name) => isEnemy(textOf(name))) : [];
}

/** The filter, as other documents reach it. */
export const QeltEnemyActorFilter = {
  filterEnemyActors,
  isEnemyActor: (name: unknown, catalog?: unknown) => filterEnemyActors([name], catalog).length > 0,
};
