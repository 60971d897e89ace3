import { inject, Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { createEffect, provideEffects } from '@ngrx/effects';
import { createActionGroup, createFeature, createReducer, emptyProps, on, props, provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { defer, map, mergeMap, NEVER, of, Subject, take, throwError, type Observable } from 'rxjs';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { write } from './write';
import { WriteQueue } from './write-queue';

const Page = createActionGroup({
  source: 'Notes',
  events: {
    Rename: props<{ id: number; title: string }>(),
    Delete: props<{ id: number }>(),
    Copy: emptyProps(),
    Done: props<{ title: string }>(),
    Failed: props<{ title: string }>(),
  },
});

const notes = createFeature({
  name: 'notes',
  reducer: createReducer<{ done: string[]; failed: string[] }>(
    { done: [], failed: [] },
    on(Page.done, (state, { title }) => ({ ...state, done: [...state.done, title] })),
    on(Page.failed, (state, { title }) => ({ ...state, failed: [...state.failed, title] })),
  ),
});

@Injectable()
class NotesEffects {
  private readonly api = inject(ApiClient);

  readonly rename$ = createEffect(() =>
    write({
      on: [Page.rename],
      key: ({ id }) => id,
      enqueue: 'if changed',
      send: ({ id, title }, appName) =>
        this.api.patch(appName, apiPath`/notes/${id}/`, { title }).pipe(map(() => Page.done({ title }))),
      failure: (_, { title }) => Page.failed({ title }),
    }),
  );

  readonly delete$ = createEffect(() =>
    write({
      on: [Page.delete],
      key: ({ id }) => id,
      send: ({ id }, appName) =>
        this.api.delete(appName, apiPath`/notes/${id}/`).pipe(map(() => Page.done({ title: `no ${id}` }))),
    }),
  );

  readonly copy$ = createEffect(() =>
    write({
      on: [Page.copy],
      send: (_, appName) =>
        this.api.post(appName, apiPath`/copies/`, {}).pipe(
          mergeMap(() => this.api.post(appName, apiPath`/invitations/`, {})),
          map(() => Page.done({ title: 'copy' })),
        ),
    }),
  );
}

const setUp = () => setUpStore(provideState(notes), provideEffects(NotesEffects));

describe('write', () => {
  it('sends one request on a double tap, and requests for different records in parallel', () => {
    const { dispatch, requests } = setUp();
    [1, 1, 2].forEach((id) => dispatch(Page.delete({ id })));
    expect(requests('/notes/').map(({ request }) => request.url.at(-2))).toEqual(['1', '2']);
  });

  it('lists its action as pending until the response arrives', () => {
    const { dispatch, respond, respondWithError } = setUp();
    const pendingActions = TestBed.inject(PendingActions);
    const deleted = () => [1, 2].map((id) => pendingActions.has(Page.delete, { id }));
    [1, 1, 2].forEach((id) => dispatch(Page.delete({ id })));
    expect([deleted(), pendingActions.has(Page.delete), pendingActions.has(Page.copy)]).toEqual([
      [true, true],
      true,
      false,
    ]);
    respond('/notes/1/');
    expect(deleted()).toEqual([false, true]);
    respondWithError('/notes/2/');
    expect(deleted()).toEqual([false, false]);
  });

  it('with "if changed", enqueues a different write, even after a failure, but drops an equal one', () => {
    const { dispatch, request, read, toasts } = setUp();
    for (const title of ['a', 'a', 'b', 'a']) dispatch(Page.rename({ id: 1, title }));

    for (const [title, status] of [
      ['a', 200],
      ['b', 500],
      ['a', 200],
    ] as const) {
      const sent = request('/notes/1/');
      expect(sent.request.body).toEqual({ title });
      sent.flush({}, { status, statusText: 'Answer' });
    }
    expect(read(notes.selectNotesState)).toEqual({ done: ['a', 'a'], failed: ['b'] });
    expect(toasts()).toEqual(['TOAST_WARN_MESSAGE_DEFAULT']);
  });

  it('delays a read until the pending writes have settled, but for 10 seconds at most', () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    setUp();
    const queue = TestBed.runInInjectionContext(() => new WriteQueue());
    const saved = new Subject<never>();
    const reads: string[] = [];
    queue.send({ record: 1, send: () => saved });
    queue.send({ record: 2, send: () => NEVER });

    queue.afterPendingWrites(of('after both')).subscribe((read) => reads.push(read));
    saved.complete();
    vi.advanceTimersByTime(9000);
    expect(reads).toEqual([]);
    vi.advanceTimersByTime(1000);
    expect(reads).toEqual(['after both']);
  });

  it('lets the user resend after 30 seconds, and then ignores the response to an older, different write', () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    setUp();
    const queue = TestBed.runInInjectionContext(() => new WriteQueue());
    const log: string[] = [];
    const send = (choice: string, response$: Observable<string>) => {
      const send$ = defer(() => {
        log.push(choice);
        return response$;
      });
      queue
        .send({ record: 1, operation: { choice }, enqueue: 'if changed', canResend: true, send: () => send$ })
        .subscribe(() => log.push(`${choice} stored`));
    };
    const late = new Subject<string>();
    send('soup', late);
    send('pie', of(''));
    vi.advanceTimersByTime(30_000);
    send('fish', late);
    vi.advanceTimersByTime(30_000);
    send('fish', NEVER);
    late.next('');
    late.complete();
    expect(log).toEqual(['soup', 'fish', 'fish', 'fish stored']);
  });

  it('keeps a write pending although another queue has finished a write of the same action', () => {
    setUp();
    const [queue, other] = TestBed.runInInjectionContext(() => [new WriteQueue(), new WriteQueue()] as const);
    const operation = { type: 'open' };
    const log: string[] = [];
    const read = new Subject<string>();
    queue.send({ record: 1, operation, enqueue: true, send: () => read }).subscribe(() => log.push('read'));
    other.send({ record: 1, operation, send: () => of('') });
    queue.send({ record: 1, enqueue: true, send: () => of('') }).subscribe(() => log.push('archived'));
    read.next('');
    read.complete();
    expect(log).toEqual(['read', 'archived']);
  });

  it('repeats a read if a write has succeeded meanwhile, but not if it has failed', () => {
    setUp();
    const queue = TestBed.runInInjectionContext(() => new WriteQueue());
    const responses: Subject<string>[] = [];
    const reads: string[] = [];
    const read$ = defer(() => {
      const response = new Subject<string>();
      responses.push(response);
      return response.pipe(take(1));
    });
    queue.readUpToDate(read$).subscribe((read) => reads.push(read));

    queue.send({ record: 1, send: () => of('like') });
    responses[0]?.next('without the like');
    expect(reads).toEqual([]);
    queue.send({ record: 2, suppressErrorToast: true, send: () => throwError(() => new Error('Refused')) });
    responses[1]?.next('with it');
    expect([reads, responses.length]).toEqual([['with it'], 2]);
  });

  it('after a logout, sends no waiting write and no second request, and ignores responses', () => {
    const { dispatch, respond, requests, read } = setUp();
    dispatch(Page.rename({ id: 1, title: 'first' }));
    dispatch(Page.rename({ id: 1, title: 'second' }));
    dispatch(Page.copy());
    dispatch(AuthenticationActions.logout());

    respond('/notes/1/');
    respond('/copies/');
    expect(requests('/')).toEqual([]);
    expect(read(notes.selectDone)).toEqual([]);

    dispatch(Page.rename({ id: 1, title: 'third' }));
    respond('/notes/1/');
    expect(read(notes.selectDone)).toEqual(['third']);
  });
});
