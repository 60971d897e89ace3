import { inject, Injectable } from '@angular/core';
import { readLatest } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { write } from '@core/data/writing/write';
import { WriteQueue } from '@core/data/writing/write-queue';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { filter, map, mergeMap, switchMap, takeUntil, tap } from 'rxjs';
import { BusinessCardsApiService } from '../../data/business-cards-api.service';
import { BusinessCardsActions, UserBusinessCardsEditPageActions as Edit } from '../../data/business-cards.actions';
import { businessCardsFeature } from '../../data/business-cards.reducer';
import { normaliseDesign, designToSave, injectCardDraft } from './edit-form';
import { UserBusinessCardsApiService } from './user-business-cards-api.service';

@Injectable()
export class UserBusinessCardsEditEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(UserBusinessCardsApiService);
  private readonly businessCardsApi = inject(BusinessCardsApiService);
  private readonly toastService = inject(ToastService);
  private readonly draft = injectCardDraft();
  private readonly storedDesign = inject(Store).selectSignal(businessCardsFeature.selectDesign);
  private readonly writes = new WriteQueue();

  readonly enterPage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Edit.enterPage),
      mergeMap(() => [Edit.getAppBusinessCardDesign(), Edit.getAppBusinessCardSettings()]),
    ),
  );

  /**
   * Reloads the design of the user's own card even if it is already in the store, because the user may have changed it
   * on another device.
   */
  readonly getMyCard$ = createEffect(() =>
    readLive({
      on: [Edit.enterPage],
      until: [Edit.leavePage],
      isUnannounced: true,
      read: (_, appName) =>
        this.writes
          .readUpToDate(this.businessCardsApi.getMyCardDesign(appName))
          .pipe(map((design) => BusinessCardsActions.getMyCardDesignSuccess({ design }))),
      failure: BusinessCardsActions.getMyCardDesignFailure,
    }),
  );

  readonly getAppDesign$ = createEffect(() =>
    readLatest({
      on: [Edit.getAppBusinessCardDesign],
      until: [Edit.leavePage],
      read: (_, appName) =>
        this.api.getAppDesign(appName).pipe(map((design) => Edit.getAppBusinessCardDesignSuccess({ design }))),
      failure: Edit.getAppBusinessCardDesignFailure,
      suppressErrorToast: true,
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

  readonly saveMyCard$ = createEffect(() =>
    write({
      on: [Edit.saveMyCard],
      queue: this.writes,
      send: (_, appName) =>
        this.draft
          .save('own', {
            read: () => this.businessCardsApi.getMyCardDesign(appName),
            fallback: this.storedDesign() ?? undefined,
            contentOf: normaliseDesign,
            send: (choices) => this.api.saveMyCard(appName, designToSave(choices)),
          })
          .pipe(
            tap(() => this.toastService.success('USER_BUSINESS_CARDS_EDIT_SAVED_SUCCESS_TOAST')),
            map((design) => Edit.saveMyCardSuccess({ design })),
          ),
      failure: Edit.saveMyCardFailure,
      reportFailure: 'USER_BUSINESS_CARDS_EDIT_SAVED_FAILURE_TOAST',
    }),
  );

  readonly shareSavedDesign$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Edit.saveMyCardSuccess),
      map(({ design }) => BusinessCardsActions.getMyCardDesignSuccess({ design })),
    ),
  );

  /** Opens the cards page after a save, unless the user has since left the edit page or made more changes. */
  readonly returnAfterSave$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Edit.saveMyCard),
      switchMap(() =>
        this.actions$.pipe(ofType(Edit.saveMyCardSuccess), takeUntil(this.actions$.pipe(ofType(Edit.leavePage)))),
      ),
      filter(() => !this.draft.get('own')),
      map(() => NavigationActions.goToAppUserPage({ urlSegments: [USER_ROUTE_PATHS.businessCards] })),
    ),
  );
}
