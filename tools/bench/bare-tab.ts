/**
 * A tab that Playwright does not watch. In its own tabs it records every request, for which the page copies each response
 * and parses again every script that asks for a file. Nobody's phone does that, and a start must not be charged for it.
 */
import type { Browser, CDPSession } from 'playwright-core';
import { fields, type Unread } from '../../src/common/record';

/** A command of the browser's own protocol. */
export type Tell = (method: string, params?: object) => Promise<Unread>;

/** Runs the steps in a new tab with an empty cache and storage of its own. */
export async function inBareTab<T>(browser: Browser, steps: (tell: Tell) => Promise<T>): Promise<T> {
  const session = await browser.newBrowserCDPSession();
  const { browserContextId } = await session.send('Target.createBrowserContext');
  try {
    const { targetId } = await session.send('Target.createTarget', { url: 'about:blank', browserContextId });
    const { sessionId } = await session.send('Target.attachToTarget', { targetId, flatten: false });
    return await steps(teller(session, sessionId));
  } finally {
    await session.send('Target.disposeBrowserContext', { browserContextId });
    await session.detach();
  }
}

function teller(session: CDPSession, sessionId: string): Tell {
  const waiting = new Map<unknown, (answer: Unread) => void>();
  session.on('Target.receivedMessageFromTarget', ({ message }) => {
    const answer = fields(JSON.parse(message));
    waiting.get(answer.id)?.(answer);
  });
  return async (method, params) => {
    const id = waiting.size + 1;
    const answered = new Promise<Unread>((resolve) => waiting.set(id, resolve));
    const message = JSON.stringify({ id, method, params });
    await session.send('Target.sendMessageToTarget', { sessionId, message });
    const { result, error } = await answered;
    if (error) throw new Error(`${method}: ${fields(error).message}`);
    return fields(result);
  };
}
