import { inject } from '@angular/core';
import { debounceTime, defer, merge, of, take, timer, type Observable } from 'rxjs';
import { MissedMessagesService } from './missed-messages.service';

/** How soon the event's channel and the user's own are joined one after the other. */
const TOGETHER_MS = 300;
/** How long to wait for the channels, as some networks let no realtime connection through. */
const PATIENCE_MS = 10_000;

/**
 * Emits once the channels are joined. Put it before the first read of what no page waits for. Read earlier, it would
 * have to be read again for what was published in between.
 */
export function injectWhenListening(): Observable<unknown> {
  const missed = inject(MissedMessagesService);
  return defer(() =>
    missed.isListening ? of(true) : merge(missed.joined$.pipe(debounceTime(TOGETHER_MS)), timer(PATIENCE_MS)),
  ).pipe(take(1));
}
