import { InjectionToken } from '@angular/core';
import type { PollAnswer } from './poll.model';

/** What was entered, by poll id. A host provides it where polls can leave the screen without the user's asking. */
export const POLL_DRAFTS = new InjectionToken<Map<number, PollAnswer | undefined> | null>('Poll drafts', {
  factory: () => null,
});
