import { expect, it } from 'vitest';
import { redactReportText } from './redaction';
import { composeReport, issueAddress } from './report_text';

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
    'Kicked zoë k. and Zoë; a Rookie met R[0]*k',
    'Kicked [redacted]. and [redacted]; a Rookie met [redacted]',
  ],
])('redacts %s', (text, redacted) => {
  expect(redactReportText(text, ['Zoë', 'Zoë K', 'Rook', 'R[0]*k', ''])).toBe(redacted);
});

it('drafts an issue with a redacted title of one line, also when the cut falls into an emoji', () => {
  const form = {
    kind: 'bug',
    title: ' Rook\n  crashed ',
    sections: { Description: '💥'.repeat(20_000), Notes: ' ' },
  };
  const report = composeReport(form, '', ['Rook']);
  expect(report).toHaveLength(24_000);
  for (const text of [report, `${report.slice(0, 30)}x${report.slice(30)}`]) {
    const query = new URL(issueAddress('https://issues.example/new', text, 'bug')).searchParams;
    expect([query.get('title'), query.get('labels'), query.get('body')?.length]).toEqual([
      '[redacted] crashed',
      'bug',
      8000,
    ]);
  }
});

it('fills what the user left empty', () => {
  expect(composeReport({ kind: 'feature', title: ' ', sections: { Notes: ' ' } }, 'Packaged: no', [])).toBe(
    '# Feature request\n\nType: Feature request\n\n\n\n## Notes\n_Not provided._\n\n## Redacted Diagnostics\n\nPackaged: no',
  );
});
