import { createHash } from 'node:crypto';

/** Parts of a status with more characters than this travel once; afterwards their hash stands for them. */
const LARGE = 2000;

interface Shortened {
  data: Record<string, unknown>;
  mobileStatus: { version: 1; texts: Record<string, string> };
}

/** A status for a phone, without the large texts that it holds already. */
export function shortenStatus(status: Record<string, unknown>, known: readonly string[]): Shortened {
  const texts: Record<string, string> = {};
  const mark = (kind: 'text' | 'json', text: string) => {
    const hash = createHash('sha256').update(text).digest('hex');
    if (!known.includes(hash)) texts[hash] = text;
    return { [`__qelt_status_${kind}__`]: hash };
  };
  const data = Object.entries(status).map(([field, value]) => {
    const text = typeof value === 'string' ? value : JSON.stringify(value);
    return [field, (text?.length ?? 0) <= LARGE ? value : mark(text === value ? 'text' : 'json', text)];
  });
  return { data: Object.fromEntries(data), mobileStatus: { version: 1, texts } };
}
