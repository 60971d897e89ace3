import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { forkJoin, map, of, type Observable } from 'rxjs';
import { injectAnonymousId } from '../../polls/data/anonymous-id';
import { LivePollingApiService } from '../../polls/data/live-polling-api.service';
import { PollAnswerQueue } from '../../polls/data/poll-answer-queue.service';
import { POLL_API_PATHS } from '../../polls/data/poll-api-paths';
import type { PollGroup, PollGroupSummary, PollResponse } from '../../polls/data/poll.model';
import type { SurveyData } from './survey-run';

@Service()
export class SurveysApiService {
  private readonly api = inject(ApiClient);
  private readonly answerQueue = inject(PollAnswerQueue);
  private readonly anonymousId = injectAnonymousId();
  private readonly pollsApi = inject(LivePollingApiService);

  getSurveyModule(appName: string, moduleId: number): Observable<unknown> {
    return this.api.get(appName, POLL_API_PATHS.surveyModule(moduleId));
  }

  getPollGroups(appName: string): Observable<PollGroupSummary[]> {
    return this.api.get(appName, POLL_API_PATHS.pollGroups);
  }

  getPollGroupsForModule(appName: string, moduleId: number): Observable<PollGroupSummary[]> {
    return this.api.get(appName, POLL_API_PATHS.pollGroupsForModule(moduleId), { fields: 'id,title,polls' });
  }

  getPollGroupDetail(appName: string, pollGroupId: number): Observable<PollGroup> {
    return this.pollsApi.getPollGroup(appName, pollGroupId);
  }

  getPollResponses(appName: string): Observable<PollResponse[]> {
    return this.api.get(appName, POLL_API_PATHS.pollResponses, { anonymous_id: this.anonymousId() });
  }

  /**
   * Fetches a survey and the user's answers. If answers are still being sent, for example because the user has just
   * closed the same survey, first waits until they are stored.
   */
  getSurvey(appName: string, pollGroupId: number, sessionId?: number | null): Observable<SurveyData> {
    const survey = {
      sessionId: of(sessionId),
      pollGroupDetail: this.getPollGroupDetail(appName, pollGroupId),
      pollResponses: this.getPollResponses(appName).pipe(
        map((all) => all.filter(({ object_id = sessionId }) => !sessionId || Number(object_id) === sessionId)),
      ),
    };
    return this.answerQueue.afterPendingWrites(this.answerQueue.readUpToDate(forkJoin(survey)));
  }
}
