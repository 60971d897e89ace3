import { inject } from '@angular/core';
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
import { AppCoreActions } from '../app-core/app-core.actions';
import { injectAppName } from '../app-core/current-app-name';
import { LOGIN_ENDED } from '../authentication/login-ended';
import { ToastService } from '../notifications/toast.service';
import { UnderWay } from '../writing/under-way.service';
import { FailedReads } from './failed-reads.service';
import { LostPageService } from './lost-page.service';

export interface Read<Trigger extends ActionCreator> {
  on: readonly Trigger[];
  /** What abandons the request, besides the end of the login: "Leave Page", if a page asks. */
  until?: readonly ActionCreator[];
  /** The request, mapped to its success action. */
  read: (action: ReturnType<Trigger>, appName: string) => Observable<Action>;
  failure: (props: { error: unknown }, action: ReturnType<Trigger>) => Action;
  /** No error toast: the failure has a path of its own, or the user did not ask for the data. */
  quiet?: boolean;
  /** For what belongs to the event, or restores a login: only the opening of an event stops it, not a login's end. */
  outlivesLogin?: boolean;
  /**
   * A read that fails is sent again: after growing pauses, by "Try again", and when the device is back online. Give
   * `false` for one that must not be repeated, such as one that joins a call, and say why in a comment.
   */
  canTryAgain?: boolean;
}

interface ReadLatest<Trigger extends ActionCreator> extends Read<Trigger> {
  /**
   * For what a page shows as a whole: a tap that leads to the page on show has it read again, and the answer takes the
   * place of the first. Not for what would throw the reader back, such as a list of pages, or a survey half-way.
   */
  againAtTap?: boolean;
}

interface ReadEach<Trigger extends ActionCreator> extends Read<Trigger> {
  key: (action: ReturnType<Trigger>) => unknown;
}

/**
 * The body of an effect that reads: `createEffect(() => readLatest({ … }))`. A newer trigger abandons the request of
 * the one before. A failure is told to the user, unless the HTTP layer has done so, and the effect goes on after it.
 */
export function readLatest<Trigger extends ActionCreator>(options: ReadLatest<Trigger>): Observable<Action> {
  const { triggers$, ended$ } = injectOccasions(options);
  const send = injectRequest(options);
  const lostPage = inject(LostPageService);
  const { pageAsked$ } = inject(FailedReads);
  const appName = injectAppName();
  // If reading again fails, what is on show stays.
  const readAgain = (action: ReturnType<Trigger>) =>
    options.againAtTap
      ? pageAsked$.pipe(switchMap(() => options.read(action, appName()).pipe(catchError(() => EMPTY))))
      : EMPTY;
  return triggers$.pipe(
    switchMap((action) => concat(lostPage.watch(send(() => action)), readAgain(action)).pipe(takeUntil(ended$))),
  );
}

/** As `readLatest`, for records that load side by side. One that is already on its way is not asked for again. */
export function readEach<Trigger extends ActionCreator>({ key, ...options }: ReadEach<Trigger>): Observable<Action> {
  const { triggers$, ended$ } = injectOccasions(options);
  const send = injectRequest(options);
  return triggers$.pipe(
    groupBy(key),
    mergeMap((sameRecord$) =>
      sameRecord$.pipe(
        exhaustMap((first) => {
          let newest = first;
          /** While a failed read waits for its next try, the same record may be asked for anew. Then it is sent at once. */
          const renewed$ = sameRecord$.pipe(map((newer) => !!(newest = newer)));
          return send(() => newest, renewed$).pipe(takeUntil(ended$));
        }),
      ),
    ),
  );
}

/** What starts a read, and what ends it. */
export function injectOccasions<Trigger extends ActionCreator>({
  on,
  until = [],
  outlivesLogin,
}: Pick<Read<Trigger>, 'on' | 'until' | 'outlivesLogin'>) {
  const actions$ = inject<Actions>(Actions);
  const endings: readonly ActionCreator[] = outlivesLogin ? [AppCoreActions.initialiseApp] : LOGIN_ENDED;
  return { triggers$: actions$.pipe(ofType(...on)), ended$: actions$.pipe(ofType(...endings, ...until)) };
}

/** Sends a trigger's request until there is an answer, or once if it may not be repeated. */
function injectRequest<Trigger extends ActionCreator>({
  read,
  failure,
  quiet,
  canTryAgain = true,
}: Pick<Read<Trigger>, 'read' | 'failure' | 'quiet' | 'canTryAgain'>) {
  const failedReads = inject(FailedReads);
  const toastService = inject(ToastService);
  const underWay = inject(UnderWay);
  const appName = injectAppName();
  return (action: () => ReturnType<Trigger>, renewed$: Observable<boolean> = NEVER) => {
    const read$ = defer(() => read(action(), appName()));
    const fail = (error: unknown) => {
      if (!quiet) toastService.errorUnlessAnnounced(error);
      return failure({ error }, action());
    };
    return canTryAgain
      ? failedReads.untilAnswered(read$, fail, (error, failures) =>
          merge(failedReads.nextTry(error, failures), renewed$),
        )
      : underWay.follow(action(), read$).pipe(catchError((error: unknown) => of(fail(error))));
  };
}
