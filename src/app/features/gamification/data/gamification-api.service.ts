import { HttpClient, type HttpResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { CursorPage } from '@core/api/http/api.model';
import { modulePath } from '@core/api/http/module-path';
import { retryWithLatinDigits } from '@core/data/writing/retry-with-latin-digits';
import { latinDigits } from '@core/util/text/latin-digits';
import { map, type Observable } from 'rxjs';
import type {
  Challenge,
  ChallengeAttempt,
  ChallengeCompletion,
  ChallengeModuleSettings,
  GamificationProgress,
  LeaderboardEntry,
  ScoredCode,
} from './gamification.model';

@Service()
export class GamificationApiService {
  private readonly api = inject(ApiClient);
  private readonly http = inject(HttpClient);

  submitSingleChallenge(
    appName: string,
    challengeId: number,
    answer: string,
    { isLimited }: { isLimited: boolean },
  ): Observable<HttpResponse<ScoredCode>> {
    const send = (code: string) =>
      this.api.postResponse<ScoredCode>(appName, apiPath`/challenges/${challengeId}/code/`, { code });
    // If attempts are limited, sends the code only once, with Latin digits, because organisers use Latin digits in
    // codes.
    return isLimited ? send(latinDigits(answer)) : retryWithLatinDigits(answer, send);
  }

  submitAllChallenges(appName: string, moduleId: number, answer: string): Observable<HttpResponse<ScoredCode[]>> {
    return retryWithLatinDigits(answer, (code) =>
      this.api.postResponse(appName, apiPath`/modules/${moduleId}/challenge/try-code/`, { code }),
    );
  }

  getChallengeModule(appName: string, moduleId: number): Observable<ChallengeModuleSettings> {
    return this.api.get(appName, modulePath('challenge', moduleId));
  }

  /** Returns the challenges of all modules. */
  getChallenges(appName: string): Observable<Challenge[]> {
    return this.api.get(appName, apiPath`/challenges/`);
  }

  getChallenge(appName: string, challengeId: number): Observable<Challenge> {
    return this.api.get(appName, apiPath`/challenges/${challengeId}/`);
  }

  getChallengeAttempts(appName: string): Observable<ChallengeAttempt[]> {
    return this.api.get(appName, apiPath`/challenge-attempts/`);
  }

  /** Returns an empty list if the server requires a login, because then visitors can't have made any attempts. */
  getVisitorAttempts(appName: string): Observable<ChallengeAttempt[]> {
    return this.api
      .getIfAllowed<ChallengeAttempt[]>(appName, apiPath`/challenge-attempts/`)
      .pipe(map((attempts = []) => attempts));
  }

  getGamificationProgress(appName: string, moduleId: number): Observable<GamificationProgress> {
    return this.api.get(appName, apiPath`/modules/${moduleId}/challenge/my-progress/`);
  }

  /** `userId` is the account id, not the person id. */
  getChallengeCompletions(appName: string, userId: number): Observable<ChallengeCompletion[]> {
    return this.api.get(appName, apiPath`/completed-challenges/`, { user: userId });
  }

  getLeaderboardInitialPage(appName: string, moduleId: number): Observable<CursorPage<LeaderboardEntry>> {
    return this.api.get(appName, apiPath`/modules/${moduleId}/challenge/leaderboard/cursor/`);
  }

  getLeaderboardPage(url: string): Observable<CursorPage<LeaderboardEntry>> {
    return this.http.get<CursorPage<LeaderboardEntry>>(url);
  }
}
