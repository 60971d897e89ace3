import type { WebSocket } from 'ws';

/** Hands on each JSON object that arrives. A frame that makes no sense ends the connection, never the sandbox. */
export function onFrame(socket: WebSocket, handle: (frame: object) => void): void {
  socket.on('error', () => socket.terminate());
  socket.on('message', (bytes: Buffer) => {
    try {
      const frame: unknown = JSON.parse(bytes.toString());
      if (typeof frame === 'object' && frame !== null) handle(frame);
    } catch {
      socket.close(1003, 'Malformed frame');
    }
  });
}

export function sendFrame(socket: WebSocket, frame: object): void {
  socket.send(JSON.stringify(frame));
}
