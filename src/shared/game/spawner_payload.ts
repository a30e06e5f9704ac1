import { clamp, leadingInt, leadingNumber, textOf } from '../text';

/** The spawner's fields by id; both pages use the same ids. A field that a page lacks is empty. */
interface SpawnerForm {
  text(id: string): string;
  ticked(id: string): boolean;
}

interface SpawnerChoice {
  /** Whom the command is about, whether it works on AI actors or on templates. */
  actor: string;
  logoText: string;
  /** Keeps numbers within their ranges. The phone sends them as typed. */
  clamped: boolean;
}

const NUMBERS = {
  devActorCount: { read: leadingInt, min: 1, max: 12, usual: 1 },
  devActorDelay: { read: leadingNumber, min: 0, max: 30, usual: 1 },
  devActorDistance: { read: leadingNumber, min: 0, max: 20_000, usual: 350 },
  devActorScale: { read: leadingNumber, min: 0.05, max: 20, usual: 1 },
  devActorSpacing: { read: leadingNumber, min: 1, max: 5000, usual: 125 },
  devActorTargetLimit: { read: leadingInt, min: 1, max: 200, usual: 20 },
  devActorZOffset: { read: leadingNumber, min: -5000, max: 5000, usual: 0 },
  devAiIndex: { read: leadingInt, min: 0, max: 99, usual: 0 },
  devAiLimit: { read: leadingInt, min: 1, max: 100, usual: 10 },
  devLogoDistance: { read: leadingNumber, min: 0, max: 30_000, usual: 2500 },
  devLogoHeight: { read: leadingNumber, min: 0, max: 10_000, usual: 750 },
  devLogoScale: { read: leadingNumber, min: 0.01, max: 20, usual: 0.45 },
  devLogoSpacing: { read: leadingNumber, min: 1, max: 1000, usual: 70 },
};

/** The commands that work on an AI actor, and with them those on a template. */
export const NEEDS_AI_ACTOR: readonly string[] = [
  'dev_spawner_spawnai',
  'dev_spawner_probeai',
  'dev_spawner_cache',
];
export const NEEDS_ACTOR: readonly string[] = [...NEEDS_AI_ACTOR, 'dev_spawner_spawn', 'dev_spawner_targets'];

/** The lines that the barrel logo spells with actors, as the game takes them. */
export const logoTextOf = (lines: readonly string[]) => lines.map(textOf).filter(Boolean).join('|');

/** What every command of the spawner carries; the game reads the group of fields that the command needs. */
export function spawnerPayload({ text, ticked }: SpawnerForm, choice: SpawnerChoice) {
  const number = (id: keyof typeof NUMBERS) => {
    const { read, min, max, usual } = NUMBERS[id];
    const typed = read(text(id), usual);
    if (choice.clamped) return clamp(typed, min, max);
    return Number.isFinite(typed) ? typed : usual;
  };
  return {
    dev_actor_name: choice.actor,
    dev_actor_class: text('devActorClass'),
    dev_actor_count: number('devActorCount'),
    dev_actor_delay: number('devActorDelay'),
    dev_actor_disable_states: text('devActorDisableStates'),
    dev_actor_distance: number('devActorDistance'),
    dev_actor_enable_states: text('devActorEnableStates'),
    dev_actor_include_non_generated: ticked('devActorIncludeNonGenerated'),
    dev_actor_no_activate: ticked('devActorNoActivate'),
    dev_actor_scale: number('devActorScale'),
    dev_actor_spacing: number('devActorSpacing'),
    dev_actor_target_limit: number('devActorTargetLimit'),
    dev_actor_z_offset: number('devActorZOffset'),
    dev_ai_name: choice.actor,
    dev_ai_class: text('devAiClass'),
    dev_ai_count: number('devActorCount'),
    dev_ai_cache_index: number('devAiIndex'),
    dev_ai_cache_limit: number('devAiLimit'),
    dev_ai_advanced_spawn: true,
    dev_ai_direct_only: ticked('devAiDirectOnly'),
    dev_ai_distance: number('devActorDistance'),
    dev_ai_load: text('devAiLoad'),
    dev_ai_scale: number('devActorScale'),
    dev_ai_spacing: number('devActorSpacing'),
    dev_ai_z_offset: number('devActorZOffset'),
    dev_logo_actor: text('devLogoActor') || 'barrel',
    dev_logo_distance: number('devLogoDistance'),
    dev_logo_height: number('devLogoHeight'),
    dev_logo_include_non_generated: ticked('devLogoIncludeNonGenerated'),
    dev_logo_scale: number('devLogoScale'),
    dev_logo_spacing: number('devLogoSpacing'),
    dev_logo_text: choice.logoText,
  };
}
