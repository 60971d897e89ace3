import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { injectPersonalMap } from '@core/authentication/personal-map';
import type { PersonInline } from '@core/people/person-inline.model';
import type { CompanyListItem } from '@features/companies/data/company.model';
import { map } from 'rxjs';
import { MeetingBookingFacadeService } from '../data/meeting-booking-facade.service';
import { MeetingBookingPageActions } from '../data/meeting-booking.actions';
import type { MeetingId } from '../data/meeting.model';
import type { MeetingDraft } from './meeting-draft';

/** A form goes by the meeting that it amends. */
export const NEW_MEETING = 'new';

interface UnsentMeeting {
  /** Only what was changed: the meeting itself may be another by the time that its form is opened again. */
  fields: Partial<MeetingDraft>;
  people: readonly PersonInline[];
  company?: CompanyListItem;
  wantsCompanyForm?: boolean;
}

/** Half-written forms, since the form gives way to a meeting's detail, to the lists and to other pages. */
@Service()
export class UnsentMeetingsService {
  private readonly drafts = injectPersonalMap<MeetingId, UnsentMeeting>('meeting forms');
  /** The form that was sent last, unless it has been cleared since. */
  private sent?: MeetingId;

  /** The form whose meeting has arrived. */
  readonly arrived$ = inject(MeetingBookingFacadeService)
    .actionOfType(MeetingBookingPageActions.createMeetingSuccess, MeetingBookingPageActions.updateMeetingSuccess)
    .pipe(map(() => this.sent));

  constructor() {
    this.arrived$.pipe(takeUntilDestroyed()).subscribe((form) => form && this.drafts.delete(form));
  }

  keep(form: MeetingId, draft: UnsentMeeting): void {
    this.drafts.set(form, draft);
  }

  take(form: MeetingId): UnsentMeeting | undefined {
    const draft = this.drafts.get(form);
    this.drafts.delete(form);
    return draft;
  }

  onSend(form: MeetingId): void {
    this.sent = form;
  }

  /** What is written next in this form is another meeting. */
  onClear(form: MeetingId): void {
    if (this.sent === form) this.sent = undefined;
  }
}
