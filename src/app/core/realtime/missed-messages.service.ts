import { Service } from '@angular/core';
import { Subject, type Observable } from 'rxjs';
import { spreadOut } from '../streams/spread-out';

interface Notice {
  /** Of a channel: what is on show may have been read moments before. */
  isFirstJoin: boolean;
}

/** Says when messages may have been missed, so that what is on show can be read again. */
@Service()
export class MissedMessagesService {
  private readonly noticed = new Subject<Notice>();
  /** Of all notices so far. Whatever was read whole since the last one lacks nothing. */
  count = 0;

  /** Once for notices that come together. */
  readonly missed$: Observable<Notice> = this.noticed.pipe(spreadOut());

  /** For whoever joins a channel: nothing is known of what was published on it until now. */
  notice({ isFirstJoin = false } = {}): void {
    this.count++;
    this.noticed.next({ isFirstJoin });
  }
}
