import { EventEmitter } from 'node:events';

/** Ably's long polling, in the shape of a WebSocket: what is sent waits for the client's next request. */
export class PollingSocket extends EventEmitter<{ message: [Buffer]; close: [] }> {
  private frames: string[] = [];
  private wake?: () => void;

  send(frame: string): void {
    this.frames.push(frame);
    this.wake?.();
  }

  /** Everything sent since the last request, as soon as there is something. */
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
