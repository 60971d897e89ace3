import { inject } from '@angular/core';
import { debounceTime, defer, merge, of, take, timer, type Observable } from 'rxjs';
import { MissedMessagesService } from './missed-messages.service';

/** The event's channel and the user's own are joined one after the other. */
const TOGETHER_MS = 300;
/** Some networks let no realtime connection through. */
const PATIENCE_MS = 10_000;

/**
 * Emits once the channels are joined. What no page waits for is read then and not before: it would have to be read
 * again for what was published in between.
 */
export function injectWhenListening(): Observable<unknown> {
  const missed = inject(MissedMessagesService);
  return defer(() =>
    missed.isListening ? of(true) : merge(missed.noticed$.pipe(debounceTime(TOGETHER_MS)), timer(PATIENCE_MS)),
  ).pipe(take(1));
}
