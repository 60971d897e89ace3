import { Service } from '@angular/core';
import { Subject, type Observable } from 'rxjs';
import { spreadOut } from '../streams/spread-out';

interface Notice {
  /** Of a channel: what is on show may have been read moments before. */
  isFirstJoin: boolean;
  /** Nothing is missing from what was read after this. */
  joinedAt: number;
}

/** Says when messages may have been missed, so that what is on show can be read again. */
@Service()
export class MissedMessagesService {
  private readonly noticed = new Subject<Notice>();

  /** Once for notices that come together. */
  readonly missed$: Observable<Notice> = this.noticed.pipe(spreadOut());

  /** For whoever joins a channel: nothing is known of what was published on it until now. */
  notice({ isFirstJoin = false } = {}): void {
    this.noticed.next({ isFirstJoin, joinedAt: Date.now() });
  }
}
