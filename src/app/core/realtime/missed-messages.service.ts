import { Service } from '@angular/core';
import { map, Subject, switchMap, timer, type Observable } from 'rxjs';

/** A hall's phones wake together, and should not all ask in the same moment. */
const SPREAD_MS = 2000;

/** Says when messages may have been missed, so that what is on show can be read again. */
@Service()
export class MissedMessagesService {
  private readonly noticed = new Subject<void>();

  /** At a random moment within two seconds, and once for notices that come together. */
  readonly missed$: Observable<void> = this.noticed.pipe(
    switchMap(() => timer(Math.random() * SPREAD_MS)),
    map(() => undefined),
  );

  /** For whoever joins a channel: nothing is known of what was published on it until now. */
  notice(): void {
    this.noticed.next();
  }
}
