import { replaceSerials } from '../../../shared/serial_text';

const HIDDEN = '[redacted]';

/** What never leaves in a report. Paths and JSON may come escaped, as logs print them. */
const RULES: readonly (readonly [RegExp, string])[] = [
  [/[a-z]:[\\/]+Users[\\/]+[^\\/\r\n]+/gi, `C:\\Users\\${HIDDEN}`],
  // Saves lie in a folder named after the account, whose id also decrypts them.
  [/(SaveGames[\\/]+)[^\\/\r\n]+(?=[\\/])/gi, `$1${HIDDEN}`],
  // File names have an underscore beside it, which no \b sees.
  [/(?<![a-z\d])(?:7656119\d{10}|[\da-f]{32})(?![a-z\d])/gi, HIDDEN],
  [/"name"\s*:\s*"(?:[^"\\]|\\.)+"/gi, `"name":"${HIDDEN}"`],
  [/selected_player"\s*:\s*"(?:[^"\\]|\\.)*"/gi, `selected_player":"${HIDDEN}"`],
  [/(\\"(?:name|selected_player)\\")\s*:\s*\\".*?\\"/gi, `$1:\\"${HIDDEN}\\"`],
  // The game's log prints records with single quotes, unless there is one in the text.
  [/'(name|selected_player)'\s*:\s*(?:'(?:[^'\\]|\\.)*'|"(?:[^"\\]|\\.)*")/gi, `'$1':'${HIDDEN}'`],
  // Numbers as well, but not the short ones of errors.
  [
    /((["'])(?:code|pairing_?code|n|key|room|\w*(?:nonce|token|password))\\?\2)\s*:\s*(?:\\"[^"]*"|"(?:[^"\\]|\\.)*"|'(?:[^'\\]|\\.)*'|\d{4,})/gi,
    `$1:$2${HIDDEN}$2`,
  ],
  [/(pairing[ _-]?code(?:\W*[:=]\W*|\W+(?=\d))|\bcode=(?=\d{4}))(?!redacted\])[\w-]+/gi, `$1${HIDDEN}`],
  // Pairing details are copied in the language of the page.
  [/(c[oó]d(?:e|igo)[^:\d\n]{0,30}:\s*)\d{6}(?!\d)/giu, `$1${HIDDEN}`],
  [/(Varnokit Mobile \(code|(?:password|token|nonce)\s*[:=]|Bearer) *[^\s)]+/gi, `$1 ${HIDDEN}`],
];

/** Takes serials, user folders, secrets and players' names out of a text that will be public. */
export function redactReportText(text: string, playerNames: readonly string[] = []): string {
  let redacted = replaceSerials(text, '[redacted serial]');
  for (const [pattern, replacement] of RULES) redacted = redacted.replace(pattern, replacement);
  // Logs name players in plain sentences. The longest name first: it may contain a shorter one.
  for (const name of playerNames.filter(Boolean).sort((a, b) => b.length - a.length)) {
    const literal = name.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&');
    redacted = redacted.replace(new RegExp(`(?<![\\p{L}\\p{N}])${literal}(?![\\p{L}\\p{N}])`, 'giu'), HIDDEN);
  }
  return redacted;
}
