import { hostOf } from '../host/desktop_app';
import { firstAnswer, innerCall } from '../http';
import type { Pc } from '../pc';
import { serviceRoutes } from '../services/routes';

interface FilesOrder {
  operation?: string;
  path?: string;
}

interface EditorRequest {
  route: string;
  method: string;
  body: string;
}

/** Runs what a phone asks of the desktop app: a method of the PC's host, or one of two made for phones. */
export async function callDesktop(pc: Pc, method: string, args: readonly unknown[]): Promise<unknown> {
  if (method === '$pcFiles') return browseFiles(pc, (args[0] ?? {}) as FilesOrder);
  if (method === '$editorFetch') return editorFetch(pc, args[0] as EditorRequest);
  if (method === 'mobileGatewayRotateCode') pc.pairing.holdCode();
  const host = hostOf(pc);
  const outcome = await host.call(method, args);
  if ('error' in outcome) throw new Error(outcome.error);
  if ('answer' in outcome) return outcome.answer;
  const { question } = outcome;
  if (question.withoutScreen) return question.withoutScreen();
  // Somebody at the PC takes what its dialog proposes.
  const choice = question.proposal ?? question.choices[0];
  return choice === undefined ? { ok: false, canceled: true } : question.answered(choice);
}

function browseFiles(pc: Pc, { operation, path = '' }: FilesOrder): object {
  const { files } = hostOf(pc);
  try {
    if (operation === 'roots') return { ok: true, roots: files.saveFolders() };
    if (operation === 'list') return { ok: true, entries: files.list(path) };
    if (operation === 'read') return { ok: true, ...files.open(path) };
    throw new Error('Unknown file operation.');
  } catch (error) {
    return { ok: false, message: (error as Error).message };
  }
}

/** A request of the save editor to the services beside it, which on a phone are on the PC. */
async function editorFetch(pc: Pc, { route, method, body }: EditorRequest): Promise<object> {
  const call = innerCall({ method, address: route, body });
  const reply = await firstAnswer(serviceRoutes(pc), call);
  const raw = typeof reply.body === 'string' || reply.body instanceof Uint8Array;
  return {
    body: raw ? Buffer.from(reply.body as string).toString('utf8') : JSON.stringify(reply.body),
    status: reply.status ?? 200,
    contentType: reply.headers?.['Content-Type'] ?? (raw ? 'text/plain' : 'application/json'),
  };
}
