import { inject, Service } from '@angular/core';
import { Subject } from 'rxjs';
import { FailedReads } from './failed-reads.service';

/** Has the page on show read again when a tap leads to it: whoever taps has been told that something is new there. */
@Service()
export class PageReads {
  private readonly failedReads = inject(FailedReads);
  private readonly asked = new Subject<void>();

  readonly again$ = this.asked.asObservable();

  readAgain(): void {
    this.failedReads.tryAgain();
    this.asked.next();
  }
}
