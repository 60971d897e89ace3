import { inject } from '@angular/core';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { AppCoreActions } from '@core/app/app-core.actions';
import { injectAppName } from '@core/app/current-app-name';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { Actions, ofType } from '@ngrx/effects';
import type { Action, ActionCreator } from '@ngrx/store';
import {
  catchError,
  concat,
  defer,
  EMPTY,
  exhaustMap,
  groupBy,
  map,
  merge,
  mergeMap,
  NEVER,
  of,
  switchMap,
  takeUntil,
  type Observable,
} from 'rxjs';
import { FailedPageService } from './failed-page.service';

export interface Read<Trigger extends ActionCreator> {
  on: readonly Trigger[];
  /** The actions that cancel the request, in addition to a logout. For a page's data, include "Leave Page". */
  until?: readonly ActionCreator[];
  /** The request, mapped to its success action. */
  read: (action: ReturnType<Trigger>, appName: string) => Observable<Action>;
  failure: (props: { error: unknown }, action: ReturnType<Trigger>) => Action;
  /** Set if the failure is shown in another way, or if the user isn't waiting for the data. */
  suppressErrorToast?: boolean;
  /**
   * Set for data that belongs to the event, not the user, and for a request that restores a login. A logout then
   * doesn't cancel the request, but opening another event still does.
   */
  outlivesLogin?: boolean;
  /**
   * By default, a failed read is retried: with exponential backoff, on "Try again", and when the device is back online.
   * Set `false` for a request that must not be retried, such as joining a call, and say why in a comment.
   */
  canTryAgain?: boolean;
}

interface ReadLatest<Trigger extends ActionCreator> extends Read<Trigger> {
  /**
   * Reloads the data when the user taps a link to the current page. Don't set this if a reload would lose the user's
   * place, as in a paginated list or a half-completed survey.
   */
  reloadOnSameUrl?: boolean;
}

interface ReadEach<Trigger extends ActionCreator> extends Read<Trigger> {
  key: (action: ReturnType<Trigger>) => unknown;
}

/**
 * For an effect that loads data: `createEffect(() => readLatest({ … }))`. A new trigger cancels the previous request. A
 * failure doesn't end the effect, and shows an error toast, unless the HTTP layer has reported it.
 */
export function readLatest<Trigger extends ActionCreator>(options: ReadLatest<Trigger>): Observable<Action> {
  const { triggers$, ended$ } = injectTriggers(options);
  const send = injectRequest(options);
  const failedPage = inject(FailedPageService);
  const { pageReload$ } = inject(ReadRetryService);
  const appName = injectAppName();
  // A failed reload keeps the loaded data.
  const reloads = (action: ReturnType<Trigger>) =>
    options.reloadOnSameUrl
      ? pageReload$.pipe(switchMap(() => options.read(action, appName()).pipe(catchError(() => EMPTY))))
      : EMPTY;
  return triggers$.pipe(
    switchMap((action) => concat(failedPage.watch(send(() => action)), reloads(action)).pipe(takeUntil(ended$))),
  );
}

/**
 * Like `readLatest`, for records that load in parallel. A trigger for a record that is already loading sends nothing.
 */
export function readEach<Trigger extends ActionCreator>({ key, ...options }: ReadEach<Trigger>): Observable<Action> {
  const { triggers$, ended$ } = injectTriggers(options);
  const send = injectRequest(options);
  return triggers$.pipe(
    groupBy(key),
    mergeMap((sameRecord$) =>
      sameRecord$.pipe(
        exhaustMap((firstAction) => {
          let latestAction = firstAction;
          // If a failed read is waiting for its retry, another trigger for the same record retries it immediately.
          const retriggered$ = sameRecord$.pipe(map((action) => !!(latestAction = action)));
          return send(() => latestAction, retriggered$).pipe(takeUntil(ended$));
        }),
      ),
    ),
  );
}

/** Returns the actions that start a read (`triggers$`) and the actions that cancel it (`ended$`). */
export function injectTriggers<Trigger extends ActionCreator>({
  on,
  until = [],
  outlivesLogin,
}: Pick<Read<Trigger>, 'on' | 'until' | 'outlivesLogin'>) {
  const actions$ = inject<Actions>(Actions);
  const sessionEnd: readonly ActionCreator[] = outlivesLogin ? [AppCoreActions.initialiseApp] : LOGIN_ENDED;
  return { triggers$: actions$.pipe(ofType(...on)), ended$: actions$.pipe(ofType(...sessionEnd, ...until)) };
}

/** Returns a function that sends a request, and retries until it succeeds, unless `canTryAgain` is `false`. */
function injectRequest<Trigger extends ActionCreator>({
  read,
  failure,
  suppressErrorToast,
  canTryAgain = true,
}: Pick<Read<Trigger>, 'read' | 'failure' | 'suppressErrorToast' | 'canTryAgain'>) {
  const readRetry = inject(ReadRetryService);
  const toastService = inject(ToastService);
  const pendingActions = inject(PendingActions);
  const appName = injectAppName();
  return (action: () => ReturnType<Trigger>, retriggered$: Observable<boolean> = NEVER) => {
    const read$ = defer(() => read(action(), appName()));
    const fail = (error: unknown) => {
      if (!suppressErrorToast) toastService.errorUnlessShown(error);
      return failure({ error }, action());
    };
    return canTryAgain
      ? readRetry.retryUntilSuccess(read$, fail, (error, failures) =>
          merge(readRetry.nextAttempt(error, failures), retriggered$),
        )
      : pendingActions.track(action(), read$).pipe(catchError((error: unknown) => of(fail(error))));
  };
}
