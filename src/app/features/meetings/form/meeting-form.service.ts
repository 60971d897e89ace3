import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import type { PersonInline } from '@core/people/person-inline.model';
import { CompaniesApiService } from '@features/companies/data/companies-api.service';
import { PeopleApiService } from '@features/people/data/people-api.service';
import { catchError, forkJoin, map, of, type Observable } from 'rxjs';
import { MeetingBookingApiService } from '../data/meeting-booking-api.service';
import { dayWindowOf } from '../data/meeting-time';
import type { AvailabilitySlot, MeetingId, MeetingRecord, MeetingTimeRange } from '../data/meeting.model';
import { MeetingCategoryEnum } from '../data/meeting.wire';
import { meetingRefOf } from '../data/recurrence';

interface TimePickerRequest {
  people: readonly PersonInline[];
  selectedDate: string;
  availability: readonly AvailabilitySlot[];
  previouslySelected?: MeetingTimeRange;
  existingTime?: MeetingTimeRange;
  meetingId?: MeetingId;
}

/** Sends the meeting form's requests, and opens its time picker. */
@Service()
export class MeetingFormService {
  private readonly companiesApi = inject(CompaniesApiService);
  private readonly meetingsApi = inject(MeetingBookingApiService);
  private readonly overlays = inject(OverlayService);
  private readonly peopleApi = inject(PeopleApiService);
  private readonly appName = injectAppName();

  getAvailability(people: readonly PersonInline[], date: string) {
    const ids = people.map(({ id }) => id);
    const [only] = ids;
    return only !== undefined && ids.length === 1
      ? this.meetingsApi.getUserAvailability(this.appName(), only, dayWindowOf(date))
      : this.meetingsApi.getGroupAvailability(this.appName(), ids, dayWindowOf(date));
  }

  reloadMeeting(meeting: MeetingRecord): Observable<MeetingRecord | undefined> {
    return this.meetingsApi.reloadMeeting(this.appName(), meetingRefOf(meeting), MeetingCategoryEnum.Upcoming);
  }

  openTimePickerDialog(request: TimePickerRequest) {
    return this.overlays.openModal({
      component: () =>
        import('./time-picker-dialog/time-picker-dialog.component').then((file) => file.TimePickerDialogComponent),
      inputs: request,
      label: 'MEETINGS_TIME_PLACEHOLDER',
      cssClass: ['pv-modal-fit', 'meeting-time-picker-dialog'],
    });
  }

  /** Loads the company and the person in the URL. If either fails to load, its value is `undefined`. */
  getGuest({ companyId, personId }: { companyId?: number; personId?: number }) {
    const load = <Guest>(id: number | undefined, fetch: (id: number) => Observable<Guest>) =>
      id === undefined ? of(undefined) : fetch(id).pipe(catchError(() => of(undefined)));
    return forkJoin({
      company: load(companyId, (id) => this.companiesApi.getCompany(this.appName(), id)),
      person: load(personId, (id) => this.peopleApi.getPerson(this.appName(), id)),
    });
  }

  getCompanies() {
    return this.companiesApi.getCompanies(this.appName());
  }

  /** Fetches at most ten of the company's representatives, and returns those who can be booked. */
  getAvailableCompanyReps(companyId: number) {
    return this.peopleApi
      .getUncachedPaginatedPeople(this.appName(), {}, { meeting_booking_allowed: true, reps_for_company_id: companyId })
      .pipe(
        map(({ results }) =>
          results.filter((person) => person.meeting_booking_enabled && person.meeting_booking_allowed),
        ),
      );
  }
}
