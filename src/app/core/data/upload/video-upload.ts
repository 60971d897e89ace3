import { BYPASS_WORKER_PARAM } from '@core/api/http/bypass-worker';
import { UpChunk } from '@mux/upchunk';
import { firstValueFrom, fromEvent, NEVER } from 'rxjs';

/** The status 0 stands for a network error. */
const RETRIED_STATUS_CODES = [0, 408, 502, 503, 504];

/**
 * Uploads a video in chunks, and retries after network errors. The base class resumes with the next chunk after an
 * offline period, even if the previous one is still pending. A short interruption could then mix up the chunks, or
 * report success too early. So `offline` is always `false`, and `sendChunk` waits for the network.
 */
export class VideoUpload extends UpChunk {
  constructor(url: string, file: File) {
    // Bypasses the service worker, which would hide the progress. The URL may be signed, so only append to it.
    const endpoint = `${url}${url.includes('?') ? '&' : '?'}${BYPASS_WORKER_PARAM}`;
    super({ endpoint, file, attempts: 6, retryCodes: RETRIED_STATUS_CODES });
    // A busy network may fail for half a minute while the device counts as online, so use exponential backoff.
    this.on('attemptFailure', ({ detail }: CustomEvent<{ attemptsLeft: number }>) => {
      this.delayBeforeAttempt = 2 ** (this.attempts - detail.attemptsLeft - 1);
    });
  }

  override get offline(): boolean {
    return false;
  }

  protected override async sendChunk(part: Blob): ReturnType<UpChunk['sendChunk']> {
    if (!navigator.onLine) await firstValueFrom(fromEvent(window, 'online'));
    // Never resolves if the upload was aborted in the meantime. The base class does the same for a chunk that is
    // aborted in flight.
    return this.paused ? firstValueFrom(NEVER) : super.sendChunk(part);
  }
}
