import { expect, type Page } from '@playwright/test';

/**
 * For live messages that change nothing on screen. Gives a function that waits until a text has come in. Call it before
 * the visit.
 */
export function watchSockets(page: Page): (text: string) => Promise<void> {
  let received = '';
  page.on('websocket', (socket) => socket.on('framereceived', ({ payload }) => (received += payload.toString())));
  return (text) => expect.poll(() => received.includes(text), `"${text}" comes in`).toBe(true);
}
