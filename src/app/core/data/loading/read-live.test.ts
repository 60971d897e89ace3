import { HttpErrorResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { createEffect, provideEffects } from '@ngrx/effects';
import { createActionGroup, createFeature, createReducer, emptyProps, on, props, provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { map, NEVER, of, Subject, throwError } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { initialListState, listLoaded, loadFailed } from './list-state';
import { LiveReader } from './live-reader.service';
import { MissedMessagesService } from './missed-messages.service';
import { readLive } from './read-live';

const Page = createActionGroup({
  source: 'Queue',
  events: {
    'Enter Page': emptyProps(),
    'Leave Page': emptyProps(),
    'Load Success': props<{ names: string[] }>(),
    'Load Failure': props<{ error: unknown }>(),
  },
});

const queue = createFeature({
  name: 'queue',
  reducer: createReducer(
    initialListState<string>(),
    on(Page.loadSuccess, (state, { names }) => listLoaded(state, names)),
    on(Page.loadFailure, (state) => loadFailed({ ...state, rows: [], status: 'loading' })),
  ),
});

const changes = new Subject<string>();

@Injectable()
class QueueEffects {
  private readonly api = inject(ApiClient);

  readonly load$ = createEffect(() =>
    readLive({
      on: [Page.enterPage],
      until: [Page.leavePage],
      changes: () => changes,
      read: (_, appName) => this.get(appName, 'all'),
      reload: (_, appName, changed, isJustRead) =>
        this.get(appName, changed.join('-') || (isJustRead ? 'just-read' : 'missed')),
      failure: Page.loadFailure,
    }),
  );

  private get(appName: string, part: string) {
    return this.api.get<string[]>(appName, apiPath`/queue/${part}/`).pipe(map((names) => Page.loadSuccess({ names })));
  }
}

const setUp = () => setUpStore(provideState(queue), provideEffects(QueueEffects));

describe('a page that readLive loads', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('reloads after changes, one reload at a time with a delay in between, until it is closed', () => {
    const { dispatch, respond, requests } = setUp();
    dispatch(Page.enterPage());
    ['a', 'b'].forEach((change) => changes.next(change));
    respond('/queue/all/', []);
    expect(requests('/queue/')).toEqual([]);
    vi.advanceTimersByTime(500);
    respond('/queue/a-b/', []);

    // A correction of the device's clock doesn't prolong the delay.
    vi.setSystemTime(Date.now() - 3_600_000);
    changes.next('c');
    respond('/queue/c/', []);

    changes.next('d');
    dispatch(Page.leavePage());
    vi.advanceTimersByTime(5000);
    expect(requests('/queue/')).toEqual([]);
  });

  it('reloads once, within ten seconds, after messages may have been missed', () => {
    const { dispatch, respond, requests } = setUp();
    const missedMessages = TestBed.inject(MissedMessagesService);
    dispatch(Page.enterPage());
    respond('/queue/all/', []);
    vi.advanceTimersByTime(10_000);
    missedMessages.reportGap();
    missedMessages.reportGap();
    vi.advanceTimersByTime(10_000);
    respond('/queue/missed/', []);
    vi.advanceTimersByTime(10_000);
    expect(requests('/queue/')).toEqual([]);

    // A change arrives before the full reload is due. Its own reload fetches only this change, so the full reload still
    // follows.
    missedMessages.reportGap();
    changes.next('a');
    respond('/queue/a/', []);
    vi.advanceTimersByTime(10_000);
    respond('/queue/missed/', []);
    vi.advanceTimersByTime(500);

    // The page is opened again before the full reload is due. It is then up to date, and needs no reload.
    missedMessages.reportGap();
    vi.advanceTimersByTime(100);
    dispatch(Page.enterPage());
    respond('/queue/all/', []);
    vi.advanceTimersByTime(10_000);
    expect(requests('/queue/')).toEqual([]);
  });

  it('keeps its data if a reload fails, unless the record no longer exists, and recovers from both', () => {
    const { dispatch, respond, respondWithError, read, toasts } = setUp();
    const change = (name: string) => {
      changes.next(name);
      vi.advanceTimersByTime(500);
    };
    dispatch(Page.enterPage());
    respondWithError('/queue/all/');
    expect([read(queue.selectStatus), toasts().length]).toEqual(['failed', 1]);

    change('a');
    respondWithError('/queue/all/');
    vi.advanceTimersByTime(500);
    TestBed.inject(ReadRetryService).tryAgain();
    respond('/queue/all/', ['Maya']);
    change('b');
    respondWithError('/queue/b/');
    expect([read(queue.selectRows), toasts().length]).toEqual([['Maya'], 1]);

    // The retry doesn't wait for the next change.
    vi.advanceTimersByTime(1500);
    respondWithError('/queue/missed/');
    change('c');
    respondWithError('/queue/missed/', 404);
    expect(read(queue.selectStatus)).toBe('failed');
    change('d');
    respond('/queue/all/', ['Tom']);
    expect(read(queue.selectRows)).toEqual(['Tom']);
  });

  it('doesn’t retry earlier for a change if the server is too busy', () => {
    const { dispatch, respond, respondWithError, requests } = setUp();
    dispatch(Page.enterPage());
    respondWithError('/queue/all/', 503);
    changes.next('a');
    vi.advanceTimersByTime(9000);
    expect(requests('/queue/')).toEqual([]);
    vi.advanceTimersByTime(6000);
    respond('/queue/all/', []);
  });

  it('reloads unannounced changes once when the phone wakes, and after a lost connection', () => {
    setUp();
    const read = vi.fn(() => of(null));
    const missedMessages = TestBed.inject(MissedMessagesService);
    const source = { changes$: NEVER, read, failure: () => null, isUnannounced: true };
    const subscription = TestBed.inject(LiveReader).watchRecord(source).subscribe();
    missedMessages.reportGap({ hiddenMs: 5000 });
    // The channel is joined before the reload for the first gap is due, so one reload is enough for both gaps.
    missedMessages.reportGap({ isFirstJoin: true });
    vi.advanceTimersByTime(2500);
    expect(read).toHaveBeenCalledTimes(2);
    missedMessages.reportGap();
    vi.advanceTimersByTime(60_000);
    expect(read).toHaveBeenCalledTimes(2);
    missedMessages.reportGap();
    vi.advanceTimersByTime(10_000);
    subscription.unsubscribe();
    expect(read).toHaveBeenCalledTimes(3);
  });

  it('doesn’t reload start-up data when the channel is joined, even if the first read was rejected', () => {
    setUp();
    const read = vi.fn(() => throwError(() => new HttpErrorResponse({ status: 403 })));
    const source = { changes$: NEVER, read, failure: () => null, isReadAtStart: true };
    const subscription = TestBed.inject(LiveReader).watchRecord(source).subscribe();
    TestBed.inject(MissedMessagesService).reportGap({ isFirstJoin: true });
    vi.advanceTimersByTime(5000);
    subscription.unsubscribe();
    expect(read).toHaveBeenCalledOnce();
  });
});
