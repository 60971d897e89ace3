import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { isDeepEqual } from '@core/collections/is-deep-equal';
import { readLatest } from '@core/loading/read-latest';
import { ToastService } from '@core/notifications/toast.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { write } from '@core/writing/write';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { filter, map, mergeMap, switchMap, takeUntil, tap } from 'rxjs';
import { BusinessCardsActions, UserBusinessCardsEditPageActions as Edit } from '../../data/business-cards.actions';
import { CardDraftService } from './card-draft.service';
import { UserBusinessCardsApiService } from './user-business-cards-api.service';

@Injectable()
export class UserBusinessCardsEditEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(UserBusinessCardsApiService);
  private readonly toastService = inject(ToastService);
  private readonly draft = inject(CardDraftService);
  private readonly lastSave = toSignal(this.actions$.pipe(ofType(Edit.saveMyCard)));

  readonly enterPage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Edit.enterPage),
      mergeMap(() => [Edit.getAppBusinessCardDesign(), Edit.getAppBusinessCardSettings()]),
    ),
  );

  readonly getAppDesign$ = createEffect(() =>
    readLatest({
      on: [Edit.getAppBusinessCardDesign],
      until: [Edit.leavePage],
      read: (_, appName) =>
        this.api.getAppDesign(appName).pipe(map((design) => Edit.getAppBusinessCardDesignSuccess({ design }))),
      failure: Edit.getAppBusinessCardDesignFailure,
      quiet: true,
    }),
  );

  readonly getAppSettings$ = createEffect(() =>
    readLatest({
      on: [Edit.getAppBusinessCardSettings],
      until: [Edit.leavePage],
      read: (_, appName) =>
        this.api.getAppSettings(appName).pipe(map((settings) => Edit.getAppBusinessCardSettingsSuccess({ settings }))),
      failure: Edit.getAppBusinessCardSettingsFailure,
    }),
  );

  /** Only the last save's answer counts: an earlier one would undo in the form what was changed since. */
  readonly saveMyCard$ = createEffect(() =>
    write({
      on: [Edit.saveMyCard],
      inTurn: 'if changed',
      send: (save, appName) =>
        this.api.saveMyCard(appName, save.payload).pipe(
          filter(() => isDeepEqual(save, this.lastSave())),
          tap(() => this.draft.onSaved(save.payload)),
          tap(() => this.toastService.success('USER_BUSINESS_CARDS_EDIT_SAVED_SUCCESS_TOAST')),
          map((design) => Edit.saveMyCardSuccess({ design })),
        ),
      failure: Edit.saveMyCardFailure,
      tell: 'USER_BUSINESS_CARDS_EDIT_SAVED_FAILURE_TOAST',
    }),
  );

  readonly shareSavedDesign$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Edit.saveMyCardSuccess),
      map(({ design }) => BusinessCardsActions.getMyCardDesignSuccess({ design })),
    ),
  );

  /** Whoever has moved on during a slow save, or changed more, is not pulled back. */
  readonly returnAfterSave$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Edit.saveMyCard),
      switchMap(() =>
        this.actions$.pipe(ofType(Edit.saveMyCardSuccess), takeUntil(this.actions$.pipe(ofType(Edit.leavePage)))),
      ),
      filter(() => !this.draft.find()),
      map(() => NavigationActions.goToAppUserPage({ urlSegments: [USER_ROUTE_PATHS.businessCards] })),
    ),
  );
}
