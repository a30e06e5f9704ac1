import { setTimeout as wait } from 'node:timers/promises';
import { load } from 'js-yaml';
import type { Answer, Route } from '../http';
import type { Pc } from '../pc';
import { decryptSave, encryptSave } from './save_format';

interface Order {
  command?: string;
  steamid?: string;
  sav_data?: string;
  yaml_content?: string;
}

/**
 * The save encryption service.
 *
 * Faults: `save.delay` (value: ms), `save.silent`, `save.status` (value: HTTP status, the body is a web page),
 * `save.text` (the reply is called plain text), `save.empty` (success without data), `save.answer` (value: the whole
 * reply), `save.structured` (the document as a record instead of its text), `save.field` (value: another name for the
 * field that holds an encrypted file).
 */
export function saveRoutes(pc: Pc): Route[] {
  return [
    ({ method, path, json }) =>
      path.includes('/sealbox/') && method === 'POST' ? answerSave(pc, json<Order>()) : undefined,
  ];
}

async function answerSave({ faults }: Pc, order: Order): Promise<Answer> {
  const delay = faults.strike('save.delay');
  if (delay) await wait(Number(delay.value ?? 3000));
  if (faults.strike('save.silent')) await new Promise(() => {});
  const status = faults.strike('save.status');
  if (status) return { status: Number(status.value ?? 500), body: '<html><b>Server error</b></html>' };
  if (faults.strike('save.empty')) return { body: { success: true } };
  const answer = faults.strike('save.answer');
  if (answer) return { body: answer.value };
  const reply = convert(order);
  if (reply.yaml_content && faults.strike('save.structured'))
    return { body: { success: true, yaml_data: load(reply.yaml_content.replaceAll(/: !tags\b/g, ':')) } };
  const field = reply.encrypted && faults.strike('save.field');
  if (field) return { body: { success: true, [String(field.value)]: reply.encrypted } };
  return faults.strike('save.text') ? { body: JSON.stringify(reply) } : { body: reply };
}

function convert(order: Order): {
  success: boolean;
  yaml_content?: string;
  encrypted?: string;
  error?: string;
} {
  try {
    const id = order.steamid?.trim();
    if (!id) throw new Error('The Steam or Epic ID is missing');
    if (order.command === 'decrypt' && order.sav_data)
      return { success: true, yaml_content: decryptSave(Buffer.from(order.sav_data, 'base64'), id) };
    if (order.command === 'encrypt' && order.yaml_content)
      return { success: true, encrypted: encryptSave(order.yaml_content, id).toString('base64') };
    throw new Error('Unknown command');
  } catch (error) {
    return { success: false, error: (error as Error).message };
  }
}
