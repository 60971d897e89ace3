import { EventEmitter } from 'node:events';

/** Ably's long polling, with the interface of a WebSocket: frames wait for the client's next request. */
export class PollingSocket extends EventEmitter<{ message: [Buffer]; close: [] }> {
  private frames: string[] = [];
  private wake?: () => void;

  send(frame: string): void {
    this.frames.push(frame);
    this.wake?.();
  }

  /** Returns all frames since the last request. If there are none, waits for the next frame. */
  async nextFrames(): Promise<string> {
    if (this.frames.length === 0) await new Promise<void>((resolve) => (this.wake = resolve));
    return `[${this.frames.splice(0).join()}]`;
  }

  close(): void {
    this.emit('close');
    this.wake?.();
  }

  terminate(): void {
    this.close();
  }
}
