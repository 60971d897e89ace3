import { inject, Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { createEffect, provideEffects } from '@ngrx/effects';
import { createActionGroup, createFeature, createReducer, emptyProps, on, props, provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { map } from 'rxjs';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';
import { NOT_FOUND_FAILURES } from '../routing/not-found-failures';
import { FailedReads } from './failed-reads.service';
import { initialListState, listLoaded, loadFailed, refreshStarted } from './list-state';
import { LostPageService } from './lost-page.service';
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

describe('a list read with readLatest', () => {
  it('has failed while it holds nothing, and keeps its rows through a failed refresh', () => {
    const { dispatch, answer, refuse, read, toasts } = setUp();
    dispatch(Page.enterPage({ moduleId: 1 }));
    refuse('/rooms/1/');
    dispatch(Page.refresh({ moduleId: 1 }));
    refuse('/rooms/1/');
    expect(read(rooms.selectStatus)).toBe('failed');

    dispatch(Page.refresh({ moduleId: 1 }));
    answer('/demo/rooms/1/', ['Atrium']);
    dispatch(Page.refresh({ moduleId: 1 }));
    refuse('/rooms/1/');
    expect(read(rooms.selectRoomsState)).toMatchObject({ status: 'loaded', rows: ['Atrium'] });
    expect(toasts()).toContain('TOAST_WARN_MESSAGE_DEFAULT');
  });

  it('sends again what has failed, once, until the page is left', () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const { dispatch, answer, refuse, requests, read } = setUp();
    const reads = TestBed.inject(FailedReads);
    dispatch(Page.enterPage({ moduleId: 1 }));
    reads.tryAgain();
    refuse('/rooms/1/');

    reads.tryAgain();
    reads.tryAgain();
    expect(reads.isTryingAgain()).toBe(true);
    refuse('/rooms/1/', 404);
    vi.advanceTimersByTime(60_000);
    window.dispatchEvent(new Event('online'));
    expect(requests('/rooms/')).toEqual([]);
    vi.advanceTimersByTime(10_000);
    answer('/rooms/1/', ['Atrium']);
    expect([read(rooms.selectRows), reads.isTryingAgain()]).toEqual([['Atrium'], false]);

    dispatch(Page.refresh({ moduleId: 1 }));
    refuse('/rooms/1/');
    dispatch(Page.leavePage());
    reads.tryAgain();
    expect(requests('/rooms/')).toEqual([]);
  });

  it('sends again by itself what was lost, with growing pauses, and tells of it once', () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const { dispatch, answer, refuse, requests, read, toasts } = setUp();
    const reads = TestBed.inject(FailedReads);
    dispatch(Page.enterPage({ moduleId: 1 }));
    refuse('/rooms/1/');
    vi.advanceTimersByTime(6000);
    refuse('/rooms/1/');
    vi.advanceTimersByTime(6000);
    expect(requests('/rooms/')).toEqual([]);
    vi.advanceTimersByTime(6000);
    expect([read(rooms.selectStatus), reads.isTryingAgain(), toasts().length]).toEqual(['failed', false, 1]);

    // Whoever taps now waits for the request that is under way.
    reads.tryAgain();
    expect(reads.isTryingAgain()).toBe(true);
    answer('/rooms/1/', ['Atrium']);
    expect([read(rooms.selectRows), reads.isTryingAgain()]).toEqual([['Atrium'], false]);
  });

  it('shows a page as lost until its record comes, is refused, or is no longer wanted', () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const { dispatch, answer, refuse } = setUp();
    const isLost = TestBed.inject(LostPageService).isLost;
    TestBed.inject(NOT_FOUND_FAILURES).add(Page.loadFailure.type);
    for (const [ending, end] of Object.entries({
      answered: () => answer('/rooms/1/', ['Atrium']),
      refused: () => refuse('/rooms/1/', 404),
      left: () => dispatch(Page.leavePage()),
    })) {
      dispatch(Page.enterPage({ moduleId: 1 }));
      refuse('/rooms/1/');
      vi.advanceTimersByTime(6000);
      expect(isLost()).toBe(true);
      end();
      expect([ending, isLost()]).toEqual([ending, false]);
    }
  });

  it('abandons a request for a newer one, and when the page is left', () => {
    const { dispatch, requests } = setUp();
    dispatch(Page.refresh({ moduleId: 1 }));
    dispatch(Page.enterPage({ moduleId: 2 }));
    expect(requests('/rooms/1/')).toEqual([]);
    dispatch(Page.leavePage());
    expect(requests('/rooms/2/')).toEqual([]);
  });
});
