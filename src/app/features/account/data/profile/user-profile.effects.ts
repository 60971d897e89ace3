import { inject, Injectable } from '@angular/core';
import { isPermanentError } from '@core/api/http/http-status';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { ObserverModel } from '@core/api/models/api-models';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { readLive } from '@core/data/loading/read-live';
import { isOutcomeUnknown } from '@core/data/writing/send-or-find';
import { write } from '@core/data/writing/write';
import { WriteQueue } from '@core/data/writing/write-queue';
import { TriggerHandlerService } from '@core/navigation/event-triggers/trigger-handler.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { filterNotNull } from '@core/util/streams/filter-not-null';
import { createEffect } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import {
  catchError,
  concat,
  defaultIfEmpty,
  defer,
  EMPTY,
  forkJoin,
  from,
  ignoreElements,
  map,
  merge,
  mergeMap,
  switchMap,
  take,
  tap,
  type Observable,
} from 'rxjs';
import { CustomFieldsService } from './custom-fields.service';
import { PEOPLE_FIELD_TYPE } from './displayed-fields';
import { profileChanges, type Profile } from './profile-changes';
import { contentOf, createProfileForm, injectProfileDraft, type ProfileContent } from './profile-form';
import { UserProfileApiService } from './user-profile-api.service';
import { UserProfileApiActions, UserProfilePageActions, type ProfileLists } from './user-profile.actions';

const toActions = ({ person, lists }: Profile) => [
  AuthenticationApiActions.refreshAuthenticatedPersonSuccess({ authenticatedPerson: person }),
  UserProfileApiActions.getUserProfilePageDataSuccess(lists),
];

const storedContentOf = ({ person, lists }: Profile) => contentOf(createProfileForm(person, lists));

@Injectable()
export class UserProfileEffects {
  private readonly api = inject(UserProfileApiService);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly authenticationApi = inject(AuthenticationApiService);
  private readonly customFields = inject(CustomFieldsService);
  private readonly draft = injectProfileDraft();
  private readonly toast = inject(ToastService);
  private readonly triggers = inject(TriggerHandlerService);
  private readonly pendingActions = inject(PendingActions);
  private readonly writes = new WriteQueue();

  readonly loadUserProfilePageData$ = createEffect(() =>
    readLive({
      on: [UserProfilePageActions.enterPage],
      until: [UserProfilePageActions.leavePage],
      isUnannounced: true,
      read: () => this.readPage(),
      // Skips the reload during a save, because the save fetches the profile itself. A parallel reload would mistake
      // the text that is being saved for another device's change.
      reload: () => (this.pendingActions.has(UserProfilePageActions.updateProfile) ? EMPTY : this.readPage()),
      failure: UserProfileApiActions.getUserProfilePageDataFailure,
    }),
  );

  readonly updateProfile$ = createEffect(() =>
    write({
      on: [UserProfilePageActions.updateProfile],
      queue: this.writes,
      send: (_, appName) =>
        defer(() => {
          const changedFields = this.draft.changedFields('own');
          return this.draft.readAndRebase('own', { read: () => this.readProfile(), contentOf: storedContentOf }).pipe(
            switchMap(({ current, hasClash }) =>
              // If another device has changed the same text, the field now contains both versions. Doesn't save yet, so
              // that the user can merge them.
              hasClash && this.hasMergedText(changedFields, storedContentOf(current))
                ? from(toActions(current))
                : this.save(current, appName),
            ),
          );
        }),
    }),
  );

  readonly handleTriggers$ = createSideEffect([UserProfileApiActions.uploadImageSuccess], () =>
    this.triggers.handle(ObserverModel.EventTypeEnum.PROFILEPICTUREUPLOADED, ''),
  );

  /** Sends all requests, even if some fail. Shows a toast with the outcome when all requests have ended. */
  private save(profile: Profile, app: string): Observable<Action> {
    const stored = storedContentOf(profile);
    const content = this.draft.get('own') ?? stored;
    this.draft.onSend('own', content);
    const { details, socialInfo, customFieldValues } = profileChanges(content, profile);
    let { person } = profile;
    const errors: unknown[] = [];
    const rejectedPaths: string[] = [];
    const collectErrors = <Result>(request: Observable<Result>, path?: string) =>
      request.pipe(
        catchError((error: unknown) => {
          errors.push(error);
          if (path && isPermanentError(error)) rejectedPaths.push(path);
          return EMPTY;
        }),
      );

    // Sent even if the user has changed no details, because the response updates the person in the store.
    const savePerson = this.authenticationApi.patchUserProfile(app, details).pipe(
      tap((saved) => (person = saved)),
      mergeMap((authenticatedPerson) => [
        AuthenticationApiActions.refreshAuthenticatedPersonSuccess({ authenticatedPerson }),
        ...(details.app_picture ? [UserProfileApiActions.uploadImageSuccess()] : []),
      ]),
    );
    const saveLinks = socialInfo.map((link) => {
      const isCleared = link.uuid && !link.info;
      const request = isCleared ? this.api.deleteSocialInfo(app, link) : this.api.createOrUpdateSocialInfo(app, link);
      return collectErrors(request, `socialMedia.${link.site}`);
    });
    const saveValues = customFieldValues.map((value) =>
      collectErrors(this.api.createOrUpdateCustomValue(app, value), `customFields.${value.custom_field}`),
    );

    const outcome = defer(() => collectErrors(this.readLists())).pipe(
      defaultIfEmpty(undefined),
      map((lists) => {
        const saved = storedContentOf({ person, lists: lists ?? profile.lists });
        const isFullySaved = errors.length === 0;
        // If some requests failed, a field counts as saved if its value on the server has changed. But a rejected field
        // doesn't count, because another device must have changed it.
        const isSaved = (path: string) =>
          isFullySaved || (saved[path] !== stored[path] && !rejectedPaths.includes(path));
        const savedPaths = Object.keys(content).filter((path) => content[path] !== stored[path] && isSaved(path));
        const withSavedFields = (from: ProfileContent) => ({
          ...stored,
          ...Object.fromEntries(savedPaths.map((path) => [path, from[path] ?? ''])),
        });
        // Fields that the server has not saved stay in the draft, as does newer input.
        this.draft.onSaved('own', withSavedFields(content), withSavedFields(saved));
        // The server may have stored this content even though no response arrived. `onSend` keeps a later reload from
        // mistaking the content for another device's change.
        if (errors.some(isOutcomeUnknown)) this.draft.onSend('own', content);
        this.draft.rebase('own', saved);
        if (lists && isFullySaved) {
          this.toast.success('USER_PROFILE_PROFILE_UPDATED');
          return UserProfileApiActions.updateProfileSuccess(lists);
        }
        this.toast.errorUnlessShown(errors[0]);
        return UserProfileApiActions.updateProfileFailure({ error: errors[0], stored: lists });
      }),
    );
    const saveLinksAndValues = merge(...saveLinks, ...saveValues).pipe(ignoreElements());
    return concat(merge(collectErrors(savePerson), saveLinksAndValues), outcome);
  }

  private hasMergedText(changedFields: Partial<ProfileContent>, stored: ProfileContent): boolean {
    const content = this.draft.get('own');
    return Object.entries(changedFields).some(([path, value]) => ![value, stored[path]].includes(content?.[path]));
  }

  private readPage(): Observable<Action> {
    return this.writes.readUpToDate(this.readProfile()).pipe(mergeMap(toActions));
  }

  private readProfile(): Observable<Profile> {
    return forkJoin({
      person: this.authenticationApi.getAuthenticatedPerson(this.appName()),
      lists: this.readLists(),
    });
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
