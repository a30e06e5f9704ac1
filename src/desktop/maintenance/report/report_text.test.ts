/*
 * Checks the redaction on its own, then the report and the issue draft built on top of it. The
 * expected texts are exact, so a rule that takes too much fails just like one that takes too
 * little.
 */
import { expect, it } from 'vitest';
import { redactReportText } from './redaction';
import { composeReport, issueDraft } from './report_text';

// Some parts must survive: 404 and 12 are shorter than the four digits the rule for quoted keys
// asks for, and 10054 isn't the six digits of a pairing code. User folders come out under C:\Users
// whatever their drive or slashes were.
it.each([
  ['code @Ugr$ZCm/&t<H!>t{a here', 'code [redacted serial] here'],
  ['D:\\users\\Ann Lee\\Documents\\1.sav', 'C:\\Users\\[redacted]\\Documents\\1.sav'],
  ['"C:\\\\Users\\\\Ann\\\\x.log"', '"C:\\Users\\[redacted]\\\\x.log"'],
  ['file:///c:/Users/Ann/x.log', 'file:///C:\\Users\\[redacted]/x.log'],
  [
    '{"Name" : "A \\"B\\" C", "selected_player": ""}',
    '{"name":"[redacted]", "selected_player":"[redacted]"}',
  ],
  ['"{\\"name\\": \\"Ann\\"}"', '"{\\"name\\":\\"[redacted]\\"}"'],
  ['{"v":1,"port":49775,"code":"123456"}', '{"v":1,"port":49775,"code":"[redacted]"}'],
  ['{"code": 123456, "password":9333, "n":12}', '{"code":"[redacted]", "password":"[redacted]", "n":12}'],
  [
    'pairing_code=123456 /pair?code=123456 code 404',
    'pairing_code=[redacted] /pair?code=[redacted] code 404',
  ],
  [
    'D:\\Saved\\SaveGames\\0123456789abcdef0123456789ABCDEF\\1.sav for 76561198000000001',
    'D:\\Saved\\SaveGames\\[redacted]\\1.sav for [redacted]',
  ],
  ['76561198000000001_1.sav, backup_0123456789abcdef0123456789abcdef', '[redacted]_1.sav, backup_[redacted]'],
  [
    `{'name': "Ann's", 'password': '3349', 'pairing_code': 123456, 'code': 404}`,
    `{'name':'[redacted]', 'password':'[redacted]', 'pairing_code':'[redacted]', 'code': 404}`,
  ],
  [`{"enrollNonce":"a1b2", 'token': 'a\\'b'}`, `{"enrollNonce":"[redacted]", 'token':'[redacted]'}`],
  ['"SaveGames\\\\Ann_1\\\\Profiles"', '"SaveGames\\\\[redacted]\\\\Profiles"'],
  ['Pairing code: 123456\npassword=1234', 'Pairing code: [redacted]\npassword= [redacted]'],
  [
    'Kopplungscode: 383595\nCode d’appairage : 383595\nCódigo de emparejamiento: 383595\nError code: 10054',
    'Kopplungscode: [redacted]\nCode d’appairage : [redacted]\nCódigo de emparejamiento: [redacted]\nError code: 10054',
  ],
  [
    'Kicked zoë k. and Zoë; a Rookie met R[0]*k',
    'Kicked [redacted]. and [redacted]; a Rookie met [redacted]',
  ],
])('redacts %s', (text, redacted) => {
  // Zoë stands before Zoë K to prove the sorting: replaced first, it would leave the K behind.
  // Rook must not touch Rookie, R[0]*k must be taken literally, and the empty name must be
  // skipped.
  expect(redactReportText(text, ['Zoë', 'Zoë K', 'Rook', 'R[0]*k', ''])).toBe(redacted);
});

it('drafts an issue with a redacted title of one line, and cuts what GitHub would refuse', () => {
  const form = {
    kind: 'bug',
    title: ' Rook\n  crashed ',
    sections: { Description: '💥'.repeat(20_000), Notes: ' ' },
  };
  // Each 💥 has a length of two, so the description alone is 40,000 long and has to be cut.
  const report = composeReport(form, '', ['Rook']);
  expect(report).toHaveLength(24_000);
  const draftOf = (text: string) => issueDraft('https://issues.example/new', text, 'bug');
  // In an address 💥 takes twelve characters, é six and a line break three, so the same limit holds
  // very different lengths. The cut may halve a 💥, which the optional character in the pattern
  // allows for. The title counts too: 200 é already take 1200.
  for (const [text, body, isWhole] of [
    ['# Short', '# Short', true],
    [report, expect.stringMatching(/💥{300,}.?\n\n\(Cut off here\./u), false],
    [report.replaceAll('💥', '\n'), expect.stringMatching(/\n{2000,}\(Cut off here\./), false],
    [`# ${'é'.repeat(9000)}`, expect.stringContaining('éé'), false],
  ] as const) {
    const draft = draftOf(text);
    const query = new URL(draft.address).searchParams;
    expect([query.get('body'), draft.isWhole]).toEqual([body, isWhole]);
    expect(draft.address.length).toBeLessThanOrEqual(8191);
  }
  const { searchParams } = new URL(draftOf(report).address);
  expect([searchParams.get('title'), searchParams.get('labels')]).toEqual(['[redacted] crashed', 'bug']);
});

// The four line breaks after the type come from an empty piece between two joins.
it('fills what the user left empty', () => {
  expect(composeReport({ kind: 'feature', title: ' ', sections: { Notes: ' ' } }, 'Packaged: no', [])).toBe(
    '# Feature request\n\nType: Feature request\n\n\n\n## Notes\n_Not provided._\n\n## Redacted Diagnostics\n\nPackaged: no',
  );
});
