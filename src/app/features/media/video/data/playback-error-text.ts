import { HttpErrorResponse } from '@angular/common/http';
import { NoPlaybackIdsError } from './video-api.service';
import { NO_PLAYBACK_IDS } from './vod.wire';

/** Returns the text of the toast for a library video that fails to open. `undefined` selects the default text. */
export function playbackErrorText(error: unknown): string | undefined {
  if (error instanceof NoPlaybackIdsError) return NO_PLAYBACK_IDS;
  return error instanceof HttpErrorResponse ? error.message : undefined;
}
