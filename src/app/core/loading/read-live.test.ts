import { HttpErrorResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { createEffect, provideEffects } from '@ngrx/effects';
import { createActionGroup, createFeature, createReducer, emptyProps, on, props, provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { map, NEVER, of, Subject, throwError } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';
import { MissedMessagesService } from '../realtime/missed-messages.service';
import { FailedReads } from './failed-reads.service';
import { initialListState, listLoaded, loadFailed } from './list-state';
import { LiveReader } from './live-reader.service';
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

describe('a page read with readLive', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('reads again after a change, one at a time with a pause between, until it is left', () => {
    const { dispatch, answer, requests } = setUp();
    dispatch(Page.enterPage());
    ['a', 'b'].forEach((change) => changes.next(change));
    answer('/queue/all/', []);
    expect(requests('/queue/')).toEqual([]);
    vi.advanceTimersByTime(500);
    answer('/queue/a-b/', []);

    // The device's clock is put right, which is no pause.
    vi.setSystemTime(Date.now() - 3_600_000);
    changes.next('c');
    answer('/queue/c/', []);

    changes.next('d');
    dispatch(Page.leavePage());
    vi.advanceTimersByTime(5000);
    expect(requests('/queue/')).toEqual([]);
  });

  it('reads again once, within ten seconds, after messages may have been missed', () => {
    const { dispatch, answer, requests } = setUp();
    const missed = TestBed.inject(MissedMessagesService);
    dispatch(Page.enterPage());
    answer('/queue/all/', []);
    vi.advanceTimersByTime(10_000);
    missed.notice();
    missed.notice();
    vi.advanceTimersByTime(10_000);
    answer('/queue/missed/', []);
    vi.advanceTimersByTime(10_000);
    expect(requests('/queue/')).toEqual([]);

    // A change that is heard meanwhile brings only itself.
    missed.notice();
    changes.next('a');
    answer('/queue/a/', []);
    vi.advanceTimersByTime(10_000);
    answer('/queue/missed/', []);
    vi.advanceTimersByTime(500);

    // A page that is opened meanwhile lacks nothing.
    missed.notice();
    vi.advanceTimersByTime(100);
    dispatch(Page.enterPage());
    answer('/queue/all/', []);
    vi.advanceTimersByTime(10_000);
    expect(requests('/queue/')).toEqual([]);
  });

  it('keeps what is on show through a failed reload, unless the record is gone, and recovers from either', () => {
    const { dispatch, answer, refuse, read, toasts } = setUp();
    const change = (name: string) => {
      changes.next(name);
      vi.advanceTimersByTime(500);
    };
    dispatch(Page.enterPage());
    refuse('/queue/all/');
    expect([read(queue.selectStatus), toasts().length]).toEqual(['failed', 1]);

    change('a');
    refuse('/queue/all/');
    vi.advanceTimersByTime(500);
    TestBed.inject(FailedReads).tryAgain();
    answer('/queue/all/', ['Maya']);
    change('b');
    refuse('/queue/b/');
    expect([read(queue.selectRows), toasts().length]).toEqual([['Maya'], 1]);

    // Nobody has to wait for the next change.
    vi.advanceTimersByTime(1500);
    refuse('/queue/missed/');
    change('c');
    refuse('/queue/missed/', 404);
    expect(read(queue.selectStatus)).toBe('failed');
    change('d');
    answer('/queue/all/', ['Tom']);
    expect(read(queue.selectRows)).toEqual(['Tom']);
  });

  it('asks a busy server no sooner for what has changed', () => {
    const { dispatch, answer, refuse, requests } = setUp();
    dispatch(Page.enterPage());
    refuse('/queue/all/', 503);
    changes.next('a');
    vi.advanceTimersByTime(9000);
    expect(requests('/queue/')).toEqual([]);
    vi.advanceTimersByTime(6000);
    answer('/queue/all/', []);
  });

  it('reads what no message tells of once as a phone wakes, and also after a sleep in sight', () => {
    setUp();
    const ask = vi.fn(() => of(null));
    const missed = TestBed.inject(MissedMessagesService);
    const source = { changes$: NEVER, read: ask, failure: () => null, isUnannounced: true };
    const following = TestBed.inject(LiveReader).follow(source).subscribe();
    missed.notice({ hiddenMs: 5000 });
    // Joined before the read is due.
    missed.notice({ isFirstJoin: true });
    vi.advanceTimersByTime(2500);
    expect(ask).toHaveBeenCalledTimes(2);
    missed.notice();
    vi.advanceTimersByTime(60_000);
    expect(ask).toHaveBeenCalledTimes(2);
    missed.notice();
    vi.advanceTimersByTime(10_000);
    following.unsubscribe();
    expect(ask).toHaveBeenCalledTimes(3);
  });

  it('asks once at the start, also when that is refused, and not again as the channel is joined', () => {
    setUp();
    const ask = vi.fn(() => throwError(() => new HttpErrorResponse({ status: 403 })));
    const source = { changes$: NEVER, read: ask, failure: () => null, isReadAtStart: true };
    const following = TestBed.inject(LiveReader).follow(source).subscribe();
    TestBed.inject(MissedMessagesService).notice({ isFirstJoin: true });
    vi.advanceTimersByTime(5000);
    following.unsubscribe();
    expect(ask).toHaveBeenCalledOnce();
  });
});
