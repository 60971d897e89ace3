import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import type { MeetingRecord, UserMeetingBody } from './meeting.model';

/** Notes and tags whose saving failed. The next list from the server would wipe them out, so they are kept here. */
@Service()
export class UnsavedNotesService {
  private readonly lastSent = new Map<MeetingRecord['id'], UserMeetingBody>();
  private readonly failures = new WeakSet<UserMeetingBody>();

  constructor() {
    inject(AuthenticationFacadeService)
      .loginEnded$.pipe(takeUntilDestroyed())
      .subscribe(() => this.lastSent.clear());
  }

  sent({ id }: MeetingRecord, body: UserMeetingBody): void {
    this.lastSent.set(id, body);
    this.failures.delete(body);
  }

  failed(body: UserMeetingBody): void {
    this.failures.add(body);
  }

  of({ id }: MeetingRecord): UserMeetingBody | undefined {
    const body = this.lastSent.get(id);
    return body && this.failures.has(body) ? body : undefined;
  }
}
