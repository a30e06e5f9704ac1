import { errorText } from '../../../shared/text';
import { parseYaml, type ReadOptions, USES_ALIASES, writeYaml } from './yaml_document';

/** A parsed text, or why it is no YAML. */
export type Parsed = { ok: true; document: unknown } | { ok: false; message: string };

/** The parse of a buffer's latest text: however many ask, a text of megabytes is parsed once. */
export class KeptParse {
  private kept: { text: string; parsed: Parsed } | undefined;

  /** Everybody gets the same document, so whoever changes it takes a `copyYaml` first. */
  read(text: string): Parsed {
    if (this.kept?.text !== text) this.kept = { text, parsed: tryParse(text) };
    return this.kept.parsed;
  }

  /** The text of a document, which is kept as that text's parse and must not be changed any more. May throw. */
  write(document: unknown): string {
    const text = writeYaml(document);
    this.kept = { text, parsed: { ok: true, document } };
    return text;
  }
}

/** Why a text cannot be worked with: aliases are no error, and `otherwise` speaks of one. */
export const refusalOf = (parsed: Parsed, otherwise: string) =>
  usesAliases(parsed) ? USES_ALIASES : otherwise;

export const usesAliases = (parsed: Parsed) => !parsed.ok && parsed.message === USES_ALIASES;

/** Why a text is no YAML. The parser's further lines quote the text around the place. */
export const reasonOf = (error: unknown) => errorText(error).split('\n')[0]!;

/** Reads a text that may be no YAML. */
export function tryParse(text: string, options?: ReadOptions): Parsed {
  try {
    return { ok: true, document: parseYaml(text, options) };
  } catch (error) {
    return { ok: false, message: reasonOf(error) };
  }
}
