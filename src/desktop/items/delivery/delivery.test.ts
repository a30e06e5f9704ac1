import { describe, expect, it } from 'vitest';
import type { ActionReply } from '../../../bridges/game_contract';
import { deliveryOutcome } from './delivery';
import { annotateDeliveryFailureMessage, SDK_INSTALL_RESTART_HINT } from './delivery_check';
import { expandSerialTextCopies, serialValidationMessage } from './delivery_text';

const LINE = '7, 0, 1, 70| 2, 5|| {1} {2}|';

describe('the text of a delivery', () => {
  it.each<[text: string, copies: unknown, sent: string, unique: number, total: number]>([
    ['@Ua @Ub', 2, '@Ua\n@Ua\n@Ub\n@Ub', 2, 4],
    ['`@Ua` `@Ub`', 2, '`@Ua`\n`@Ua`\n`@Ub`\n`@Ub`', 2, 4],
    ['@Ua\r\n\r\n @Ua ', 3, Array(6).fill('@Ua').join('\n'), 1, 6],
    ['@Ua note', 2, '@Ua note\n@Ua note', 1, 2],
    [LINE, '2.9', `${LINE}\n${LINE}`, 1, 2],
    // One copy goes out as it was typed.
    [' @Ua  @Ub\n\n', 'many', ' @Ua  @Ub\n\n', 2, 2],
    ['@Ua', -3, '@Ua', 1, 1],
    [' \n', 5, ' \n', 0, 0],
  ])('%j, %j times', (text, copies, sent, uniqueCount, totalCount) => {
    expect(expandSerialTextCopies(text, copies)).toMatchObject({ text: sent, uniqueCount, totalCount });
  });

  it('holds each item fifty times at most', () => {
    expect(expandSerialTextCopies('@Ua', 75)).toMatchObject({ copies: 50, totalCount: 50 });
  });

  it.each<[text: string, problem: string]>([
    [' @Ug!a/b{}~ \n', ''],
    ['', 'No @U serial is confirmed.'],
    ['@Ua\n@Ub', 'Use exactly one serial, not multiple lines.'],
    ['@Ua|b', 'Serial must be exactly one @U Base85 value.'],
    ['Ua', 'Serial must be exactly one @U Base85 value.'],
  ])('as one serial: %j', (text, problem) => {
    expect(serialValidationMessage(text)).toBe(problem);
  });
});

it.each<[reply: ActionReply, text: string, kind: string]>([
  [
    { ok: true, data: { ok: false, queued: true, message: 'Queued.' } },
    'Delivery accepted: Queued.',
    'warning',
  ],
  [
    { ok: true, data: { ok: false, message: 'Serial resolve failed.' } },
    'Delivery failed: Serial resolve failed. Open Updates',
    'bad',
  ],
  [{ ok: false, unanswered: true, message: 'It may arrive.' }, 'Delivery not confirmed: It may', 'warning'],
])('tells what became of a delivery: %o', (reply, text, kind) => {
  expect(deliveryOutcome(reply)).toMatchObject({ text: expect.stringContaining(text), kind });
});

it('says when an old mod is to blame', () => {
  const failure = annotateDeliveryFailureMessage('Serial resolve failed');
  expect(failure).toBe(`Serial resolve failed ${SDK_INSTALL_RESTART_HINT}`);
  expect(annotateDeliveryFailureMessage(failure)).toBe(failure);
  expect(annotateDeliveryFailureMessage('Party is full')).toBe('Party is full');
});
