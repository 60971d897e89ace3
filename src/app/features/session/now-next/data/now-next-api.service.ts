import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { NowNextResponse } from './now-next.model';

const HOUR_MS = 3_600_000;

@Service()
export class NowNextApiService {
  private readonly api = inject(ApiClient);

  /**
   * Returns the sessions and meetings that start within the next hour. `end` is the end of the current session. The
   * request might be sent minutes later, so the response includes everything that has started since `end`.
   */
  getNowNext(appName: string, moduleId: number, end: string) {
    const now = Date.now();
    return this.api.get<NowNextResponse>(appName, apiPath`/modules/${moduleId}/agenda/sessions/whats-next/`, {
      start__gte: toLocalIso(Math.min(now + 1000, Date.parse(end))),
      start__lte: toLocalIso(now + HOUR_MS),
    });
  }
}

/** Returns the local time with its UTC offset, such as "2027-03-28T10:15:00.000+01:00". */
function toLocalIso(time: number): string {
  const offsetMs = -new Date(time).getTimezoneOffset() * 60_000;
  const offset = (offsetMs < 0 ? '-' : '+') + new Date(Math.abs(offsetMs)).toISOString().slice(11, 16);
  return new Date(time + offsetMs).toISOString().replace('Z', offset);
}
