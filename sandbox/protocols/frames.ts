/** The part of a WebSocket's interface that the protocols use. */
export interface Socket {
  on(event: string, listener: (bytes: Buffer) => void): unknown;
  send(frame: string): void;
  close(code?: number, reason?: string): void;
  terminate(): void;
}

/** Calls the handler with each JSON object that arrives. A malformed frame closes the connection. */
export function onFrame(socket: Socket, handle: (frame: object) => void): void {
  socket.on('error', () => socket.terminate());
  socket.on('message', (bytes) => {
    try {
      const frame: unknown = JSON.parse(bytes.toString());
      if (typeof frame === 'object' && frame !== null) handle(frame);
    } catch {
      socket.close(1003, 'Malformed frame');
    }
  });
}

export function sendFrame(socket: Socket, frame: object): void {
  socket.send(JSON.stringify(frame));
}
