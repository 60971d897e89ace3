import { BYPASS_WORKER_PARAM } from '@core/api/http/bypass-worker';
import { UpChunk } from '@mux/upchunk';
import { firstValueFrom, fromEvent, NEVER } from 'rxjs';

/** A request that the network drops ends with 0. */
const RETRIED_STATUS_CODES = [0, 408, 502, 503, 504];

/**
 * Sends a video in parts. What the network drops is sent again by itself.
 *
 * The uploader's own pause while the device is offline ends with the next part, even if the last one is still on its
 * way: a short break would mix up the parts, or report a success too early. So it never learns of the break, and each
 * part waits here.
 */
export class VideoUpload extends UpChunk {
  constructor(url: string, file: File) {
    // The address may be signed, so it is only added to. The service worker would hide the progress.
    const endpoint = `${url}${url.includes('?') ? '&' : '?'}${BYPASS_WORKER_PARAM}`;
    super({ endpoint, file, attempts: 6, retryCodes: RETRIED_STATUS_CODES });
    // A crowded network may be gone for half a minute, although the device counts as online. So the pauses grow.
    this.on('attemptFailure', ({ detail }: CustomEvent<{ attemptsLeft: number }>) => {
      this.delayBeforeAttempt = 2 ** (this.attempts - detail.attemptsLeft - 1);
    });
  }

  override get offline(): boolean {
    return false;
  }

  protected override async sendChunk(part: Blob): ReturnType<UpChunk['sendChunk']> {
    if (!navigator.onLine) await firstValueFrom(fromEvent(window, 'online'));
    // Aborted meanwhile, it stays without an answer, like a part that is aborted on its way.
    return this.paused ? firstValueFrom(NEVER) : super.sendChunk(part);
  }
}
