import { Service } from '@angular/core';
import { filter, map, Subject, switchMap, timer, type Observable } from 'rxjs';

/** A hall's phones wake together, and should not all ask in the same moment. */
const SPREAD_MS = 2000;

/** Says when messages may have been missed, so that what is on show can be read again. */
@Service()
export class MissedMessagesService {
  private readonly noticed = new Subject<{ isFirstJoin: boolean }>();

  /** At a random moment within two seconds, and once for notices that come together. */
  readonly missed$ = spread(this.noticed);
  /** The same, but not when a channel is joined for the first time. */
  readonly missedSinceJoining$ = spread(this.noticed.pipe(filter(({ isFirstJoin }) => !isFirstJoin)));

  /** For whoever joins a channel: nothing is known of what was published on it until now. */
  notice(isFirstJoin = false): void {
    this.noticed.next({ isFirstJoin });
  }
}

function spread(notices: Observable<unknown>): Observable<void> {
  return notices.pipe(
    switchMap(() => timer(Math.random() * SPREAD_MS)),
    map(() => undefined),
  );
}
