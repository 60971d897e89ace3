import { HttpClient, type HttpContext, type HttpResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { catchError, defer, of, throwError, type Observable } from 'rxjs';
import { DOES_SOMETHING, JUST_ASKS } from '../http/first-answer.interceptor';
import { hasStatus, isRefusal } from '../http/http-status';
import { MAY_BE_REFUSED } from '../http/may-be-refused';
import type { ApiPath } from './api-path';
import { API_URLS } from './api-urls';

type QueryValue = string | number | boolean;

/** Absent values are left out; a list repeats its name. */
export type ApiQuery = Record<string, QueryValue | readonly QueryValue[] | null | undefined>;

/**
 * The REST calls of one event. The address is built on subscription, so a value that cannot be
 * a path segment fails the call like any refusal, and nothing is sent.
 */
@Service()
export class ApiClient {
  private readonly http = inject(HttpClient);

  /** Sent again if no answer comes, so use `getOnce` for what must not be. */
  get<T>(appName: string, path: ApiPath, query?: ApiQuery): Observable<T> {
    return this.send('GET', appName, path, undefined, query);
  }

  /** For what counts once, such as an invitation, or makes the server do something. */
  getOnce<T>(appName: string, path: ApiPath, query?: ApiQuery): Observable<T> {
    return this.send('GET', appName, path, undefined, query, DOES_SOMETHING);
  }

  /** For what the server may keep from this user. It then gives nothing, and the user is not told. */
  getIfAllowed<T>(appName: string, path: ApiPath, query?: ApiQuery): Observable<T | undefined> {
    return this.send<T>('GET', appName, path, undefined, query, MAY_BE_REFUSED).pipe(
      catchError((error: unknown) => (isRefusal(error) ? of(undefined) : throwError(() => error))),
    );
  }

  /** For a question that the server takes as a POST. As with `get`, it is sent again if no answer comes. */
  ask<T>(appName: string, path: ApiPath, body: unknown = {}, query?: ApiQuery): Observable<T> {
    return this.send('POST', appName, path, body, query, JUST_ASKS);
  }

  post<T>(appName: string, path: ApiPath, body: unknown = {}, query?: ApiQuery): Observable<T> {
    return this.send('POST', appName, path, body, query);
  }

  put<T>(appName: string, path: ApiPath, body: unknown, query?: ApiQuery): Observable<T> {
    return this.send('PUT', appName, path, body, query);
  }

  patch<T>(appName: string, path: ApiPath, body: unknown, query?: ApiQuery): Observable<T> {
    return this.send('PATCH', appName, path, body, query);
  }

  /** A 404 counts as a success: an earlier try may have deleted the record, and only its answer was lost. */
  delete(appName: string, path: ApiPath, body?: unknown): Observable<unknown> {
    return this.send('DELETE', appName, path, body).pipe(
      catchError((error: unknown) => (hasStatus(error, 404) ? of(null) : throwError(() => error))),
    );
  }

  /** For an answer whose headers matter. */
  getResponse<T>(appName: string, path: ApiPath, query?: ApiQuery): Observable<HttpResponse<T>> {
    return defer(() =>
      this.http.get<T>(API_URLS.fullUrl(appName, path), { params: toParams(query), observe: 'response' }),
    );
  }

  /** For an answer whose status matters. */
  postResponse<T>(appName: string, path: ApiPath, body: unknown): Observable<HttpResponse<T>> {
    return defer(() => this.http.post<T>(API_URLS.fullUrl(appName, path), body, { observe: 'response' }));
  }

  /** The server may take long to make the file, or send it by e-mail. So it is asked once. */
  getFile(appName: string, path: ApiPath, query?: ApiQuery): Observable<Blob> {
    return defer(() =>
      this.http.get(API_URLS.fullUrl(appName, path), {
        params: toParams(query),
        responseType: 'blob',
        context: DOES_SOMETHING,
      }),
    );
  }

  private send<T>(
    method: string,
    appName: string,
    path: ApiPath,
    body: unknown,
    query?: ApiQuery,
    context?: HttpContext,
  ): Observable<T> {
    return defer(() =>
      this.http.request<T>(method, API_URLS.fullUrl(appName, path), { body, params: toParams(query), context }),
    );
  }
}

function toParams(query: ApiQuery = {}): Record<string, QueryValue | readonly QueryValue[]> {
  return Object.fromEntries(Object.entries(query).flatMap(([name, value]) => (value == null ? [] : [[name, value]])));
}
