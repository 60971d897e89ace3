import { expect, type Page } from '@playwright/test';

/**
 * Returns a function that waits until a text has been received over a WebSocket. Use it for realtime messages that
 * change nothing on screen. Call it before the visit.
 */
export function watchSockets(page: Page): (text: string) => Promise<void> {
  let received = '';
  page.on('websocket', (socket) => socket.on('framereceived', ({ payload }) => (received += payload.toString())));
  return (text) => expect.poll(() => received.includes(text), `"${text}" is received`).toBe(true);
}
