import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { map } from 'rxjs';
import type { ScheduledItem } from './scheduled-item.model';

@Service()
export class PersonalAgendaApiService {
  private readonly api = inject(ApiClient);

  /** Returns a date string, with or without a time, for each day with items in the user's schedule. */
  getSessionDates(appName: string) {
    return this.api.get<string[]>(appName, apiPath`/scheduled-items/dates/`);
  }

  /**
   * Returns the items that start between `start` (inclusive) and `end` (exclusive). The server also includes items that
   * start at `end`, so this method removes them.
   */
  getScheduledItems(appName: string, start: string, end: string) {
    return this.api
      .get<ScheduledItem[]>(appName, apiPath`/scheduled-items/`, { start__gte: start, start__lte: end, expand: '~all' })
      .pipe(map((items) => items.filter((item) => Date.parse(item.start) < Date.parse(end))));
  }
}
