import { inject, Injectable } from '@angular/core';
import { hasStatus } from '@core/api/http/http-status';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLatest } from '@core/data/loading/read-latest';
import { write } from '@core/data/writing/write';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { filterNotNull } from '@core/util/streams/filter-not-null';
import { getProfileUpdate } from '@features/auth/data/legal/privacy-settings';
import { TosDialogService } from '@features/auth/ui/tos-dialog.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { routerNavigatedAction } from '@ngrx/router-store';
import { Store } from '@ngrx/store';
import { concatMap, EMPTY, exhaustMap, map, switchMap, take, takeUntil, type Observable } from 'rxjs';
import { UserAccountApiService } from './user-account-api.service';
import { UserAccountActions } from './user-account.actions';

@Injectable()
export class UserAccountEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(UserAccountApiService);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly authenticationApi = inject(AuthenticationApiService);
  private readonly dialogs = inject(DialogService);
  private readonly overlays = inject(OverlayService);
  private readonly tosDialogs = inject(TosDialogService);
  private readonly app = inject(Store).selectSignal(AppCoreSelectors.selectAppSettings);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  /** Emits the user's record when `readSettings$` has succeeded or failed. */
  private readonly refreshedPerson$ = this.actions$.pipe(
    ofType(
      AuthenticationApiActions.refreshAuthenticatedPersonSuccess,
      AuthenticationApiActions.refreshAuthenticatedPersonFailure,
    ),
    take(1),
    // Doesn't open the dialog if the user has opened another page in the meantime.
    takeUntil(this.actions$.pipe(ofType(routerNavigatedAction))),
    map(() => this.person()),
    filterNotNull(),
  );

  /**
   * Refetches the settings before their dialog opens, because another tab or device may have changed them. If the
   * request fails, the dialog shows the settings in the store.
   */
  readonly readSettings$ = createEffect(() =>
    readLatest({
      on: [UserAccountActions.openPrivacySettings, UserAccountActions.openNotificationSettings],
      read: (_, appName) =>
        this.authenticationApi
          .getAuthenticatedPerson(appName)
          .pipe(
            map((authenticatedPerson) =>
              AuthenticationApiActions.refreshAuthenticatedPersonSuccess({ authenticatedPerson }),
            ),
          ),
      failure: AuthenticationApiActions.refreshAuthenticatedPersonFailure,
      suppressErrorToast: true,
      // No retry: after a failure, the dialog opens with the settings in the store. These may be outdated, but a save
      // sends only those that the user has changed.
      canTryAgain: false,
    }),
  );

  readonly openPrivacySettings$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserAccountActions.openPrivacySettings),
      exhaustMap(() =>
        this.whileLoggedIn(
          this.refreshedPerson$.pipe(
            switchMap((person) => {
              const app = this.app();
              return app ? this.tosDialogs.showPrivacySettingsDialog(app, person, false) : EMPTY;
            }),
          ),
        ),
      ),
      map((settings) => UserAccountActions.savePrivacySettings({ settings })),
    ),
  );

  readonly savePrivacySettings$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserAccountActions.savePrivacySettings),
      map(({ settings }) => AuthenticationActions.patchAuthenticatedPerson({ patch: getProfileUpdate(settings) })),
    ),
  );

  readonly openNotificationSettings$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserAccountActions.openNotificationSettings),
      exhaustMap(() =>
        this.whileLoggedIn(
          this.refreshedPerson$.pipe(
            switchMap((loggedInUser) =>
              this.overlays.openModal({
                component: () =>
                  import('../../ui/notifications-modal/notifications-modal.component').then(
                    (file) => file.NotificationsModalComponent,
                  ),
                inputs: { loggedInUser },
                label: 'NOTIFICATIONS_MODAL_HEADER',
                cssClass: 'pv-modal-fit',
              }),
            ),
          ),
        ),
      ),
      map((settings) => UserAccountActions.saveNotificationSettings({ settings })),
    ),
  );

  readonly saveNotificationSettings$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserAccountActions.saveNotificationSettings),
      map(({ settings }) => AuthenticationActions.patchAuthenticatedPerson({ patch: settings })),
    ),
  );

  readonly openRequestDataPrompt$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserAccountActions.openRequestDataPrompt),
      exhaustMap(() => this.whileLoggedIn(this.dialogs.showPasswordConfirm())),
      map((password) => UserAccountActions.requestUserData({ password })),
    ),
  );

  readonly requestUserData$ = createEffect(() =>
    write({
      on: [UserAccountActions.requestUserData],
      enqueue: 'if changed',
      send: ({ password }, appName) =>
        this.api.requestPersonalData(appName, password).pipe(map(() => UserAccountActions.requestUserDataSuccess())),
      failure: UserAccountActions.requestUserDataFailure,
      suppressErrorToast: true,
    }),
  );

  readonly requestUserDataSuccess$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(UserAccountActions.requestUserDataSuccess),
        concatMap(() => this.dialogs.showSuccess({ message: 'USER_PROFILE_REQUEST_DATA_SUCCESS' })),
      ),
    { dispatch: false },
  );

  readonly requestUserDataFailure$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(UserAccountActions.requestUserDataFailure),
        map(({ error }) =>
          hasStatus(error, 422) ? 'USER_PROFILE_REQUEST_DATA_INCORRECT_PASSWORD' : 'USER_PROFILE_REQUEST_DATA_FAILURE',
        ),
        concatMap((message) => this.dialogs.showError({ message })),
      ),
    { dispatch: false },
  );

  readonly openUserDeletionPrompt$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserAccountActions.openUserDeletionPrompt),
      exhaustMap(() =>
        this.whileLoggedIn(
          this.dialogs.showConfirm({
            title: 'USER_PROFILE_GDPR_DELETE_TITLE',
            message: 'USER_PROFILE_GDPR_DELETE_MESSAGE',
          }),
        ),
      ),
      map(() => UserAccountActions.deleteUserData()),
    ),
  );

  readonly deleteUserData$ = createEffect(() =>
    write({
      on: [UserAccountActions.deleteUserData],
      send: (_, appName) =>
        this.api.deletePersonalData(appName).pipe(map(() => UserAccountActions.deleteUserDataSuccess())),
      failure: UserAccountActions.deleteUserDataFailure,
    }),
  );

  readonly deleteUserDataSuccess$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserAccountActions.deleteUserDataSuccess),
      exhaustMap(() => this.whileLoggedIn(this.dialogs.showSuccess({ message: 'USER_PROFILE_DELETE_DATA_SUCCESS' }))),
      concatMap(() => [NavigationActions.goToPage({ urlSegments: [this.appName()] }), AuthenticationActions.logout()]),
    ),
  );

  /**
   * Emits the dialog's result, if any. Closes the dialog when the login session ends, so that its result never applies
   * to the next user.
   */
  private whileLoggedIn<Result>(dialog: Observable<Result | undefined>): Observable<Result> {
    return dialog.pipe(takeUntil(this.authentication.loginEnded$), filterNotNull());
  }
}
