import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { TriggerHandlerService } from '@core/event-triggers/trigger-handler.service';
import { givenUpIfSilent } from '@core/http/silence.interceptor';
import { readLatest } from '@core/loading/read-latest';
import { ObserverModel } from '@core/models/api-models';
import { ToastService } from '@core/notifications/toast.service';
import { doOn } from '@core/store/do-on';
import { filterNotNull } from '@core/streams/filter-not-null';
import { write } from '@core/writing/write';
import { createEffect } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import {
  catchError,
  concat,
  defaultIfEmpty,
  defer,
  EMPTY,
  forkJoin,
  ignoreElements,
  map,
  merge,
  mergeMap,
  switchMap,
  take,
  type Observable,
} from 'rxjs';
import { UserProfileApiService } from '../user-profile-api.service';
import { CustomFieldsService } from './custom-fields.service';
import { PEOPLE_FIELD_TYPE } from './displayed-fields';
import type { ProfileChanges } from './profile-changes';
import { UserProfileApiActions, UserProfilePageActions, type ProfileLists } from './user-profile.actions';

@Injectable()
export class UserProfileEffects {
  private readonly api = inject(UserProfileApiService);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly authenticationApi = inject(AuthenticationApiService);
  private readonly customFields = inject(CustomFieldsService);
  private readonly person = toSignal(this.authentication.getAuthenticatedPerson());
  private readonly toast = inject(ToastService);
  private readonly triggers = inject(TriggerHandlerService);

  readonly loadUserProfilePageData$ = createEffect(() =>
    readLatest({
      on: [UserProfilePageActions.enterPage],
      until: [UserProfilePageActions.leavePage],
      read: () => this.readLists().pipe(map((lists) => UserProfileApiActions.getUserProfilePageDataSuccess(lists))),
      failure: UserProfileApiActions.getUserProfilePageDataFailure,
    }),
  );

  readonly updateProfile$ = createEffect(() =>
    write({
      on: [UserProfilePageActions.updateProfile],
      inTurn: 'if changed',
      send: (changes, appName) => this.save(changes, appName),
    }),
  );

  readonly handleTriggers$ = doOn([UserProfileApiActions.uploadImageSuccess], () =>
    this.triggers.handle(ObserverModel.EventTypeEnum.PROFILEPICTUREUPLOADED, ''),
  );

  /** Every request runs, whatever becomes of the others. Only when all have ended is the outcome known. */
  private save({ person, socialInfo, customFieldValues }: ProfileChanges, app: string): Observable<Action> {
    const hasNewPicture = person.app_picture && person.app_picture !== this.person()?.app_picture;
    const errors: unknown[] = [];
    const goOnWithout = <Result>(request: Observable<Result>) =>
      request.pipe(
        catchError((error: unknown) => {
          errors.push(error);
          return EMPTY;
        }),
      );

    // Also without a change, since the answer brings the record up to date.
    const savePerson = this.authenticationApi
      .patchUserProfile(app, person)
      .pipe(
        mergeMap((authenticatedPerson) => [
          AuthenticationApiActions.refreshAuthenticatedPersonSuccess({ authenticatedPerson }),
          ...(hasNewPicture ? [UserProfileApiActions.uploadImageSuccess()] : []),
        ]),
      );
    const saveOthers = [
      ...socialInfo.map((link) =>
        link.uuid && !link.info ? this.api.deleteSocialInfo(app, link) : this.api.createOrUpdateSocialInfo(app, link),
      ),
      ...customFieldValues.map((value) => this.api.createOrUpdateCustomValue(app, value)),
    ].map((request) => request.pipe(ignoreElements()));

    const outcome = defer(() => goOnWithout(givenUpIfSilent(this.readLists()))).pipe(
      defaultIfEmpty(undefined),
      map((stored) => {
        if (stored && errors.length === 0) {
          this.toast.success('USER_PROFILE_PROFILE_UPDATED');
          return UserProfileApiActions.updateProfileSuccess(stored);
        }
        this.toast.errorUnlessAnnounced(errors[0]);
        return UserProfileApiActions.updateProfileFailure({ error: errors[0], stored });
      }),
    );
    return concat(merge(...[savePerson, ...saveOthers].map(goOnWithout<Action>)), outcome);
  }

  private readLists(): Observable<ProfileLists> {
    return this.authentication.getAuthenticatedPerson().pipe(
      filterNotNull(),
      take(1),
      switchMap(({ id }) =>
        forkJoin({
          customFields: this.customFields.getById({
            id: String(id),
            type: PEOPLE_FIELD_TYPE,
            isOwnProfile: true,
            allowEmpty: true,
          }),
          socialInfo: this.api
            .getSocialInfo(this.appName())
            .pipe(map((links) => links.filter(({ profile }) => profile === id))),
        }),
      ),
    );
  }
}
