import { expect, test } from 'vitest';
import { spawnerPayload } from './spawner_payload';

test.each([
  ['devActorCount', '40', 'dev_ai_count', 12, 40],
  ['devActorCount', '3.7', 'dev_actor_count', 3, 3],
  ['devActorDistance', '-100', 'dev_ai_distance', 0, -100],
  ['devActorDistance', 'far', 'dev_actor_distance', 350, 350],
  ['devActorDistance', '1e999', 'dev_actor_distance', 20_000, 350],
  ['devLogoDistance', '25000', 'dev_logo_distance', 25_000, 25_000],
  ['devLogoActor', '', 'dev_logo_actor', 'barrel', 'barrel'],
] as const)('%s holding "%s"', (id, typed, field, onDesktop, onPhone) => {
  const form = { text: (asked: string) => (asked === id ? typed : ''), ticked: () => false };
  const sent = (clamped: boolean) => spawnerPayload(form, { actor: '', logoText: '', clamped })[field];
  expect([sent(true), sent(false)]).toEqual([onDesktop, onPhone]);
});
