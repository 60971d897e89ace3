import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { map } from 'rxjs';
import type { ScheduledItem } from './scheduled-item.model';

@Service()
export class PersonalAgendaApiService {
  private readonly api = inject(ApiClient);

  /** A date, or a time, on each day on which the user has something. */
  getSessionDates(appName: string) {
    return this.api.get<string[]>(appName, apiPath`/scheduled-items/dates/`);
  }

  /**
   * The items that start from `start` up to, but not at, `end`. The server includes those at `end`, so they are left
   * out here.
   */
  getScheduledItems(appName: string, start: string, end: string) {
    return this.api
      .get<ScheduledItem[]>(appName, apiPath`/scheduled-items/`, { start__gte: start, start__lte: end, expand: '~all' })
      .pipe(map((items) => items.filter((item) => Date.parse(item.start) < Date.parse(end))));
  }
}
