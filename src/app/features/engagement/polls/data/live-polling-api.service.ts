import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { API_URLS } from '@core/api/http/api-urls';
import type { Observable } from 'rxjs';
import { injectAnonymousId } from './anonymous-id';
import { POLL_API_PATHS } from './poll-api-paths';
import type { LivePollGroup, LivePollingModuleSettings, PollGroup, PollResponse } from './poll.model';

@Service()
export class LivePollingApiService {
  private readonly api = inject(ApiClient);
  private readonly anonymousId = injectAnonymousId();

  getLivePollingModule(appName: string, moduleId: number): Observable<LivePollingModuleSettings> {
    return this.api.get(appName, API_URLS.livePollingModule(moduleId));
  }

  getLivePollGroup(appName: string, livePollGroupId: number): Observable<LivePollGroup> {
    return this.api.get(appName, API_URLS.livePollGroup(livePollGroupId));
  }

  getPollGroup(appName: string, pollGroupId: number): Observable<PollGroup> {
    return this.api.get(appName, POLL_API_PATHS.pollGroup(pollGroupId), { expand: '~all' });
  }

  /**
   * For a visitor, the server searches only by the device's token, so the returned answer may belong to another
   * session.
   */
  getPollResponse(appName: string, pollId: number, sessionId: number | null): Observable<PollResponse | undefined> {
    const anonymous_id = this.anonymousId();
    const query = sessionId && !anonymous_id ? { content_type: 'session', object_id: sessionId } : { anonymous_id };
    return this.api.getIfAllowed(appName, POLL_API_PATHS.pollResponse(pollId), query);
  }
}
