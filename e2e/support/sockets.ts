import { expect, type Page } from '@playwright/test';

/**
 * Call this before the visit. The returned function waits until the page has received the given text over a WebSocket.
 * Use it for realtime messages that change nothing on screen.
 */
export function watchSockets(page: Page): (text: string) => Promise<void> {
  let received = '';
  page.on('websocket', (socket) => socket.on('framereceived', ({ payload }) => (received += payload.toString())));
  return (text) => expect.poll(() => received.includes(text), `"${text}" is received`).toBe(true);
}
