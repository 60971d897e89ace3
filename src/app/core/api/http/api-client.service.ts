import { HttpClient, type HttpContext, type HttpResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { catchError, defer, of, throwError, type Observable } from 'rxjs';
import type { ApiPath } from './api-path';
import { API_URLS } from './api-urls';
import { NOT_REPEATABLE, REPEATABLE } from './hedging.interceptor';
import { hasStatus, isPermanentError } from './http-status';
import { REJECTION_EXPECTED } from './rejection-expected';

type QueryValue = string | number | boolean;

/** Null and undefined values are omitted. An array is sent as one parameter per value. */
export type ApiQuery = Record<string, QueryValue | readonly QueryValue[] | null | undefined>;

/**
 * Sends requests to an event's REST API. URLs are built on subscription, so an invalid path segment makes the
 * observable fail, and no request is sent.
 */
@Service()
export class ApiClient {
  private readonly http = inject(HttpClient);

  /** For a GET without side effects. Hedged: if no response comes, a second request follows. */
  get<T>(appName: string, path: ApiPath, query?: ApiQuery): Observable<T> {
    return this.send('GET', appName, path, undefined, query);
  }

  /** For a GET with side effects, such as scanning a business card. It is not hedged. */
  getWithSideEffects<T>(appName: string, path: ApiPath, query?: ApiQuery): Observable<T> {
    return this.send('GET', appName, path, undefined, query, NOT_REPEATABLE);
  }

  /** For data that the user might not be allowed to see. On a 4xx response, emits `undefined` and shows no error. */
  getIfAllowed<T>(appName: string, path: ApiPath, query?: ApiQuery): Observable<T | undefined> {
    return this.send<T>('GET', appName, path, undefined, query, REJECTION_EXPECTED).pipe(
      catchError((error: unknown) => (isPermanentError(error) ? of(undefined) : throwError(() => error))),
    );
  }

  /** For a POST without side effects. It is hedged like a GET. */
  postQuery<T>(appName: string, path: ApiPath, body: unknown = {}, query?: ApiQuery): Observable<T> {
    return this.send('POST', appName, path, body, query, REPEATABLE);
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

  /** A 404 counts as success, because an earlier attempt may have deleted the record before its response was lost. */
  delete(appName: string, path: ApiPath, body?: unknown): Observable<unknown> {
    return this.send('DELETE', appName, path, body).pipe(
      catchError((error: unknown) => (hasStatus(error, 404) ? of(null) : throwError(() => error))),
    );
  }

  getResponse<T>(appName: string, path: ApiPath, query?: ApiQuery): Observable<HttpResponse<T>> {
    return defer(() =>
      this.http.get<T>(API_URLS.fullUrl(appName, path), { params: toParams(query), observe: 'response' }),
    );
  }

  postResponse<T>(appName: string, path: ApiPath, body: unknown): Observable<HttpResponse<T>> {
    return defer(() => this.http.post<T>(API_URLS.fullUrl(appName, path), body, { observe: 'response' }));
  }

  /**
   * Not hedged, because the server may take long to create the file, and some of these requests also send an e-mail.
   */
  getFile(appName: string, path: ApiPath, query?: ApiQuery): Observable<Blob> {
    return defer(() =>
      this.http.get(API_URLS.fullUrl(appName, path), {
        params: toParams(query),
        responseType: 'blob',
        context: NOT_REPEATABLE,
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
