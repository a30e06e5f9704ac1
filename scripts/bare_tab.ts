import { EventEmitter, once } from 'node:events';
import type { Browser } from '@playwright/test';

/** A tab that is spoken to in the browser's own protocol. */
interface BareTab {
  send(method: string, params?: object): Promise<unknown>;
  /** What an expression gives in the page; a promise is waited for. */
  evaluate<T>(expression: string): Promise<T>;
  close(): Promise<unknown>;
}

/**
 * Opens a tab that Playwright doesn't watch, with empty storage and caches. In its own tabs it records every
 * download on the page's thread, which for a large file is a longer pause than any that the page makes.
 */
export async function openBareTab(browser: Browser): Promise<BareTab> {
  const root = await browser.newBrowserCDPSession();
  const { browserContextId } = await root.send('Target.createBrowserContext');
  const { targetId } = await root.send('Target.createTarget', { url: 'about:blank', browserContextId });
  const { sessionId } = await root.send('Target.attachToTarget', { targetId });
  const replies = new EventEmitter();
  root.on('Target.receivedMessageFromTarget', ({ message }) => {
    const reply = JSON.parse(message);
    replies.emit(String(reply.id), reply);
  });
  let sent = 0;
  const send = async (method: string, params = {}) => {
    const id = ++sent;
    const replied = once(replies, String(id));
    await root.send('Target.sendMessageToTarget', {
      sessionId,
      message: JSON.stringify({ id, method, params }),
    });
    const [{ result, error }] = await replied;
    if (error) throw new Error(`${method}: ${error.message}`);
    return result;
  };
  return {
    send,
    async evaluate(expression) {
      const asked = { expression, awaitPromise: true, returnByValue: true };
      const { result, exceptionDetails } = await send('Runtime.evaluate', asked);
      if (exceptionDetails) throw new Error(result.description);
      return result.value;
    },
    close: () => root.send('Target.disposeBrowserContext', { browserContextId }),
  };
}
