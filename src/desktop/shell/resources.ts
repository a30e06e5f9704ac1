import { callHost } from '../../bridges/desktop_contract';

/** What one of the app's own data files holds. Rejects with the host's reason when it can't be read. */
export async function loadResourceJson(name: string): Promise<unknown> {
  const reply = await callHost('readResourceJson', name);
  if (!reply.ok) throw new Error(reply.message || `Failed to load ${name}`);
  return reply.data;
}
