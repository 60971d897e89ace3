import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { TriggerHandlerService } from '@core/event-triggers/trigger-handler.service';
import { readLatest } from '@core/loading/read-latest';
import { ObserverModel } from '@core/models/api-models';
import { toastFailures } from '@core/notifications/toast-failures';
import { ToastService } from '@core/notifications/toast.service';
import { filterNotNull } from '@core/streams/filter-not-null';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import {
  catchError,
  concat,
  concatMap,
  defer,
  EMPTY,
  forkJoin,
  ignoreElements,
  map,
  merge,
  mergeMap,
  of,
  switchMap,
  take,
  takeUntil,
  tap,
  withLatestFrom,
  type Observable,
} from 'rxjs';
import { UserProfileApiService } from '../user-profile-api.service';
import { CustomFieldsService } from './custom-fields.service';
import { PEOPLE_FIELD_TYPE } from './displayed-fields';
import type { ProfileChanges } from './profile-changes';
import { UserProfileApiActions, UserProfilePageActions, type ProfileLists } from './user-profile.actions';

@Injectable()
export class UserProfileEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(UserProfileApiService);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly authenticationApi = inject(AuthenticationApiService);
  private readonly customFields = inject(CustomFieldsService);
  private readonly toast = inject(ToastService);
  private readonly triggers = inject(TriggerHandlerService);

  readonly loadUserProfilePageData$ = createEffect(() =>
    readLatest({
      on: [UserProfilePageActions.enterPage],
      until: [UserProfilePageActions.leavePage, ...LOGIN_ENDED],
      read: () =>
        this.authentication.getAuthenticatedPerson().pipe(
          filterNotNull(),
          take(1),
          switchMap(({ id }) => this.readLists(id)),
          map((lists) => UserProfileApiActions.getUserProfilePageDataSuccess(lists)),
        ),
      failure: UserProfileApiActions.getUserProfilePageDataFailure,
    }),
  );

  readonly updateProfile$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserProfilePageActions.updateProfile),
      withLatestFrom(this.authentication.getAuthenticatedPerson()),
      concatMap(([changes, before]) => this.save(changes, before).pipe(takeUntil(this.authentication.loginEnded$))),
    ),
  );

  readonly handleTriggers$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(UserProfileApiActions.uploadImageSuccess),
        tap(() => this.triggers.handle(ObserverModel.EventTypeEnum.PROFILEPICTUREUPLOADED, '')),
      ),
    { dispatch: false },
  );

  readonly updateProfileSuccess$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(UserProfileApiActions.updateProfileSuccess),
        tap(() => this.toast.success('USER_PROFILE_PROFILE_UPDATED')),
      ),
    { dispatch: false },
  );

  readonly failureToast$ = toastFailures(UserProfileApiActions.updateProfileFailure);

  /** Every request runs, whatever becomes of the others. Only when all have ended is the outcome known. */
  private save(
    { person, socialInfo, customFieldValues }: ProfileChanges,
    before?: AuthenticatedPerson,
  ): Observable<Action> {
    const app = this.appName();
    const errors: unknown[] = [];

    const requests: Observable<Action>[] = [
      this.authenticationApi.patchUserProfile(app, person).pipe(
        mergeMap((authenticatedPerson) => {
          const hasNewPicture = person.app_picture && person.app_picture !== before?.app_picture;
          return [
            AuthenticationApiActions.refreshAuthenticatedPersonSuccess({ authenticatedPerson }),
            ...(hasNewPicture ? [UserProfileApiActions.uploadImageSuccess()] : []),
          ];
        }),
      ),
      ...[
        ...socialInfo.map((link) =>
          link.uuid && !link.info ? this.api.deleteSocialInfo(app, link) : this.api.createOrUpdateSocialInfo(app, link),
        ),
        ...customFieldValues.map((value) => this.api.createOrUpdateCustomValue(app, value)),
      ].map((request) => request.pipe(ignoreElements())),
    ];
    const noteFailure = catchError<Action, typeof EMPTY>((error: unknown) => {
      errors.push(error);
      return EMPTY;
    });

    const outcome = defer(() => this.readLists(person.id)).pipe(
      map((stored) =>
        errors.length > 0
          ? UserProfileApiActions.updateProfileFailure({ error: errors[0], stored })
          : UserProfileApiActions.updateProfileSuccess(stored),
      ),
      catchError((error: unknown) => of(UserProfileApiActions.updateProfileFailure({ error }))),
    );
    return concat(merge(...requests.map((request) => request.pipe(noteFailure))), outcome);
  }

  private readLists(personId: number): Observable<ProfileLists> {
    return forkJoin({
      customFields: this.customFields.getById({
        id: String(personId),
        type: PEOPLE_FIELD_TYPE,
        isOwnProfile: true,
        allowEmpty: true,
      }),
      socialInfo: this.api
        .getSocialInfo(this.appName())
        .pipe(map((links) => links.filter(({ profile }) => profile === personId))),
    });
  }
}
