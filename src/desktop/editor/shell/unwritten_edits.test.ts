import { expect, it, vi } from 'vitest';
import { tellParent } from './host_bridge';
import { guardUnwrittenEdits, reportUnwrittenEdits } from './unwritten_edits';

vi.mock('./host_bridge', () => ({ tellParent: vi.fn() }));

it('tells the desktop tools of every edit, and when all of them were undone', () => {
  vi.useFakeTimers();
  vi.stubGlobal('window', { addEventListener: vi.fn() });
  let text = 'stored';
  guardUnwrittenEdits(() => text !== 'stored');
  for (const typed of ['stored!', 'stored!!', 'stored!', 'stored']) {
    text = typed;
    reportUnwrittenEdits(true);
  }
  vi.runAllTimers();
  const told = vi.mocked(tellParent).mock.calls.map(([message]) => message);
  expect(told).toEqual(
    [false, true, true, true, true, false].map((qeltEditorUnwritten) => ({ qeltEditorUnwritten })),
  );
});
