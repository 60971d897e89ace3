import { Service } from '@angular/core';
import { map, Subject, switchMap, timer, type Observable } from 'rxjs';

/** A hall's phones wake together, and should not all ask in the same moment. */
const SPREAD_MS = 2000;

interface Notice {
  /** Of a channel: what is on show may have been read moments before. */
  isFirstJoin: boolean;
}

/** Says when messages may have been missed, so that what is on show can be read again. */
@Service()
export class MissedMessagesService {
  private readonly noticed = new Subject<Notice>();

  /** At a random moment within two seconds, and once for notices that come together. */
  readonly missed$: Observable<Notice> = this.noticed.pipe(
    switchMap((notice) => timer(Math.random() * SPREAD_MS).pipe(map(() => notice))),
  );

  /** For whoever joins a channel: nothing is known of what was published on it until now. */
  notice({ isFirstJoin = false }: Partial<Notice> = {}): void {
    this.noticed.next({ isFirstJoin });
  }
}
