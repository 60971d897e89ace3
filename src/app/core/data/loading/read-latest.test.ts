import { inject, Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { NOT_FOUND_FAILURES } from '@core/routing/not-found-failures';
import { createEffect, provideEffects } from '@ngrx/effects';
import { createActionGroup, createFeature, createReducer, emptyProps, on, props, provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { map } from 'rxjs';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { FailedPageService } from './failed-page.service';
import { initialListState, listLoaded, loadFailed, refreshStarted } from './list-state';
import { readLatest } from './read-latest';

const Page = createActionGroup({
  source: 'Rooms',
  events: {
    'Enter Page': props<{ moduleId: number }>(),
    Refresh: props<{ moduleId: number }>(),
    'Leave Page': emptyProps(),
    'Load Success': props<{ rooms: string[] }>(),
    'Load Failure': props<{ error: unknown }>(),
  },
});

const rooms = createFeature({
  name: 'rooms',
  reducer: createReducer(
    initialListState<string>(),
    on(Page.enterPage, () => initialListState<string>()),
    on(Page.refresh, (state) => refreshStarted(state)),
    on(Page.loadSuccess, (state, { rooms }) => listLoaded(state, rooms)),
    on(Page.loadFailure, (state) => loadFailed(state)),
  ),
});

@Injectable()
class RoomsEffects {
  private readonly api = inject(ApiClient);

  readonly load$ = createEffect(() =>
    readLatest({
      on: [Page.enterPage, Page.refresh],
      until: [Page.leavePage],
      read: ({ moduleId }, appName) =>
        this.api.get<string[]>(appName, apiPath`/rooms/${moduleId}/`).pipe(map((rooms) => Page.loadSuccess({ rooms }))),
      failure: Page.loadFailure,
    }),
  );
}

const setUp = () => setUpStore(provideState(rooms), provideEffects(RoomsEffects));

describe('a list that readLatest loads', () => {
  it('shows a failure if it is empty, and keeps its rows if a refresh fails', () => {
    const { dispatch, respond, respondWithError, read, toasts } = setUp();
    dispatch(Page.enterPage({ moduleId: 1 }));
    respondWithError('/rooms/1/');
    dispatch(Page.refresh({ moduleId: 1 }));
    respondWithError('/rooms/1/');
    expect(read(rooms.selectStatus)).toBe('failed');

    dispatch(Page.refresh({ moduleId: 1 }));
    respond('/demo/rooms/1/', ['Atrium']);
    dispatch(Page.refresh({ moduleId: 1 }));
    respondWithError('/rooms/1/');
    expect(read(rooms.selectRoomsState)).toMatchObject({ status: 'loaded', rows: ['Atrium'] });
    expect(toasts()).toContain('TOAST_WARN_MESSAGE_DEFAULT');
  });

  it('retries once on "Try again" or when back online, until the page is closed', () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const { dispatch, respond, respondWithError, requests, read } = setUp();
    const readRetry = TestBed.inject(ReadRetryService);
    dispatch(Page.enterPage({ moduleId: 1 }));
    readRetry.tryAgain();
    respondWithError('/rooms/1/');

    readRetry.tryAgain();
    readRetry.tryAgain();
    expect(readRetry.isTryingAgain()).toBe(true);
    respondWithError('/rooms/1/', 404);
    vi.advanceTimersByTime(60_000);
    window.dispatchEvent(new Event('online'));
    expect(requests('/rooms/')).toEqual([]);
    vi.advanceTimersByTime(10_000);
    respond('/rooms/1/', ['Atrium']);
    expect([read(rooms.selectRows), readRetry.isTryingAgain()]).toEqual([['Atrium'], false]);

    dispatch(Page.refresh({ moduleId: 1 }));
    respondWithError('/rooms/1/');
    dispatch(Page.leavePage());
    readRetry.tryAgain();
    expect(requests('/rooms/')).toEqual([]);
  });

  it('retries automatically with exponential backoff, and reports the failure once', () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const { dispatch, respond, respondWithError, requests, read, toasts } = setUp();
    const readRetry = TestBed.inject(ReadRetryService);
    dispatch(Page.enterPage({ moduleId: 1 }));
    respondWithError('/rooms/1/');
    vi.advanceTimersByTime(6000);
    respondWithError('/rooms/1/');
    vi.advanceTimersByTime(6000);
    expect(requests('/rooms/')).toEqual([]);
    vi.advanceTimersByTime(6000);
    expect([read(rooms.selectStatus), readRetry.isTryingAgain(), toasts().length]).toEqual(['failed', false, 1]);

    // If the user taps "Try again" during an automatic retry, the spinner appears for that retry.
    readRetry.tryAgain();
    expect(readRetry.isTryingAgain()).toBe(true);
    respond('/rooms/1/', ['Atrium']);
    expect([read(rooms.selectRows), readRetry.isTryingAgain()]).toEqual([['Atrium'], false]);
  });

  it('marks its page as failed until a retry succeeds or is rejected, or the page is closed', () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const { dispatch, respond, respondWithError } = setUp();
    const hasFailed = TestBed.inject(FailedPageService).hasFailed;
    TestBed.inject(NOT_FOUND_FAILURES).add(Page.loadFailure.type);
    for (const [ending, end] of Object.entries({
      loaded: () => respond('/rooms/1/', ['Atrium']),
      rejected: () => respondWithError('/rooms/1/', 404),
      closed: () => dispatch(Page.leavePage()),
    })) {
      dispatch(Page.enterPage({ moduleId: 1 }));
      respondWithError('/rooms/1/');
      vi.advanceTimersByTime(6000);
      expect(hasFailed()).toBe(true);
      end();
      expect([ending, hasFailed()]).toEqual([ending, false]);
    }
  });

  it('cancels its request when a newer one starts, and when the page is closed', () => {
    const { dispatch, requests } = setUp();
    dispatch(Page.refresh({ moduleId: 1 }));
    dispatch(Page.enterPage({ moduleId: 2 }));
    expect(requests('/rooms/1/')).toEqual([]);
    dispatch(Page.leavePage());
    expect(requests('/rooms/2/')).toEqual([]);
  });
});
