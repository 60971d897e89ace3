import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { PaginationStore, type PageRequest } from '@core/data/paging/pagination.store';
import { PeopleApiService } from '@features/people/data/people-api.service';
import type { BookablePersonListItem } from '@features/people/data/person.model';

/** The people who allow meeting requests. */
@Injectable()
export class MeetingPeoplePaginationStore extends PaginationStore<BookablePersonListItem> {
  private readonly api = inject(PeopleApiService);
  private readonly appName = injectAppName();

  protected override showsErrorToast() {
    return false;
  }

  protected fetchResource({ offset, limit, search }: PageRequest) {
    return this.api.getUncachedPaginatedPeople(
      this.appName(),
      { limit, search },
      { offset, meeting_booking_allowed: true },
    );
  }
}
