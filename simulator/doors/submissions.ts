import type { CodeSubmission } from '../../src/bridges/host_records';
import { submitFieldsFromCard } from '../../src/shared/game/catalogue_submission';
import type { Answer } from '../http';
import type { Pc } from '../pc';
import { callDesktop } from './desktop_calls';
import { refuse } from './game_bridge';

type Reply = Record<string, unknown> & { ok?: boolean; message?: string };

/** Item codes that are sent to the outside catalogue from a phone: the PC reads the code, then submits it. */
export async function answerSubmission(pc: Pc, path: string, body: unknown): Promise<Answer> {
  const call = async (method: string, ...args: unknown[]) =>
    (await callDesktop(pc, method, args).catch((error: Error) => ({
      ok: false,
      message: error.message,
    }))) as Reply;
  if (path === '/mobile/ryx/submit') return { body: await call('submitRyxCode', body as CodeSubmission) };
  if (path !== '/mobile/ryx/prepare') return refuse(404, `The gateway has no ${path}.`);
  const converted = await call('serialToolsConvert', String((body as Reply).serial ?? ''));
  if (!converted.ok) return { body: converted };
  const { serialized: serial, deserialized: human } = converted;
  const resolved = await call('serialCardResolve', { serials: [serial] });
  const [{ card = {} } = {}] = (resolved.cards ?? []) as { card?: Record<string, unknown> }[];
  return {
    body: {
      ok: true,
      human,
      serial,
      fields: submitFieldsFromCard(card, { deserialized: human }),
      capture: await call('captureNativeCard', { serial }),
    },
  };
}
