import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { API_URLS } from '@core/api/http/api-urls';
import type { CursorPage } from '@core/api/http/api.model';
import { modulePath } from '@core/api/http/module-path';
import { defer, map, type Observable } from 'rxjs';
import type { QandaModuleSettings, QandaQuestion, QandaQuestionPage, QandaSession, QandaVote } from './qanda.model';

type NewVote = { person: number } | { anonymous_id?: string };
type NewQuestion = { qanda: number; text: string } & ({ asked_by: number } | { anonymous_id?: string });

const questionsPath = (qandaId: number) => apiPath`/qanda/${qandaId}/questions/cursor/`;

@Service()
export class QandaApiService {
  private readonly api = inject(ApiClient);
  private readonly http = inject(HttpClient);

  getQandaModule(appName: string, moduleId: number): Observable<QandaModuleSettings> {
    return this.api.get(appName, modulePath('qanda', moduleId));
  }

  getQandas(appName: string): Observable<QandaSession[]> {
    return this.api.get(appName, apiPath`/qanda/`);
  }

  getQanda(appName: string, qandaId: number): Observable<QandaSession> {
    return this.api.get(appName, apiPath`/qanda/${qandaId}/`);
  }

  getQandaVotes(appName: string, anonymousToken?: string): Observable<QandaVote[]> {
    return this.api.get(appName, apiPath`/qanda-votes/`, { anonymous_id: anonymousToken });
  }

  getQandaInitialCursorPagination(appName: string, qandaId: number, ordering: string): Observable<QandaQuestionPage> {
    const query = new URLSearchParams({ ordering }).toString();
    return defer(() => this.getQandaCursorFromUrl(`${API_URLS.fullUrl(appName, questionsPath(qandaId))}?${query}`));
  }

  getQandaCursorFromUrl(url: string): Observable<QandaQuestionPage> {
    return this.http.get<CursorPage<QandaQuestion>>(url).pipe(map((page) => ({ ...page, currentUrl: url })));
  }

  /** Returns the questions in the server's default order. */
  getQandaQuestions(appName: string, qandaId: number, cursor?: string | null): Observable<CursorPage<QandaQuestion>> {
    return this.api.get(appName, questionsPath(qandaId), { cursor });
  }

  /** The response may be empty. */
  submitQuestion(appName: string, qandaId: number, body: NewQuestion): Observable<QandaQuestion | null> {
    return this.api.post(appName, apiPath`/qanda/${qandaId}/questions/`, body);
  }

  submitVote(appName: string, qandaId: number, questionId: number, body: NewVote): Observable<QandaVote> {
    return this.api.post(appName, apiPath`/qanda/${qandaId}/questions/${questionId}/vote/`, body);
  }
}
