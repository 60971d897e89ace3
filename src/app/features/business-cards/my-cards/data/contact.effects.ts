import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { DialogService } from '@core/dialogs/dialog.service';
import { OverlayService } from '@core/dialogs/overlay.service';
import { UrlUtilityService } from '@core/links/url-utility.service';
import { FilesService } from '@core/native/files.service';
import { ToastService } from '@core/notifications/toast.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type ActionCreator } from '@ngrx/store';
import {
  catchError,
  concatMap,
  exhaustMap,
  filter,
  groupBy,
  map,
  mergeMap,
  of,
  startWith,
  switchMap,
  takeUntil,
  tap,
} from 'rxjs';
import { injectUnsentTexts } from '../../data/unsent-texts';
import { writeEach } from '../../data/write-each';
import { UserBusinessCardsPageActions as Page } from './page.actions';
import { UserBusinessCardsApiService } from './user-business-cards-api.service';
import { userBusinessCardsFeature } from './user-business-cards.reducer';

/** What the user does with the cards that they have collected. */
@Injectable()
export class UserBusinessCardsContactEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(UserBusinessCardsApiService);
  private readonly appName = injectAppName();
  private readonly dialogs = inject(DialogService);
  private readonly files = inject(FilesService);
  private readonly links = inject(UrlUtilityService);
  private readonly overlays = inject(OverlayService);
  private readonly store = inject(Store);
  private readonly toastService = inject(ToastService);
  private readonly unsavedNotes = injectUnsentTexts();

  private readonly selected = this.store.selectSignal(userBusinessCardsFeature.selectContactsSelected);
  private readonly others = this.store.selectSignal(userBusinessCardsFeature.selectContactsWithoutSelected);
  private readonly loginEnded$ = this.actions$.pipe(ofType(...LOGIN_ENDED));

  readonly phone$ = createEffect(
    () =>
      this.selectedOn(Page.phoneSelectedContact).pipe(
        tap(({ card: { profile } }) => profile.phone && this.links.openPhoneNumber(profile.phone)),
      ),
    { dispatch: false },
  );

  readonly email$ = createEffect(
    () =>
      this.selectedOn(Page.emailSelectedContact).pipe(
        tap(({ card: { profile } }) => profile.email && this.links.openEmail(profile.email)),
      ),
    { dispatch: false },
  );

  readonly downloadSelected$ = createEffect(() =>
    this.selectedOn(Page.downloadSelectedContact).pipe(map(({ id }) => Page.downloadContact({ id }))),
  );

  readonly downloadContact$ = createEffect(() =>
    writeEach({
      on: [Page.downloadContact],
      key: ({ id }) => id,
      write: ({ id }, appName) =>
        this.api.downloadContact(appName, id).pipe(
          mergeMap((file) => this.files.downloadFile({ file, fileName: 'contact', appName })),
          map(() => Page.downloadContactSuccess({ id })),
        ),
      failure: Page.downloadContactFailure,
    }),
  );

  readonly downloadAllContacts$ = createEffect(() =>
    writeEach({
      on: [Page.downloadAllContacts],
      key: ({ type }) => type,
      write: (_, appName) =>
        this.api.downloadAllContacts(appName).pipe(
          mergeMap((file) => this.files.downloadFile({ file, fileName: 'contacts', appName })),
          map(() => Page.downloadAllContactsSuccess()),
        ),
      failure: Page.downloadAllContactsFailure,
    }),
  );

  /** The selection moves on at once, so a second tap must wait for the answer: it would mean another contact. */
  readonly deleteSelected$ = createEffect(() =>
    this.selectedOn(Page.deleteSelectedContact).pipe(
      exhaustMap(({ id }) =>
        this.dialogs.showConfirm({ title: 'CONFIRM_DELETE_TITLE', message: 'CONFIRM_DELETE_MESSAGE' }).pipe(
          map(() => Page.deleteContact({ id })),
          takeUntil(this.actions$.pipe(ofType(Page.leavePage))),
          startWith(
            ...this.others()
              .slice(0, 1)
              .map((contact) => Page.selectContact({ contact })),
          ),
        ),
      ),
    ),
  );

  readonly deleteContact$ = createEffect(() =>
    writeEach({
      on: [Page.deleteContact],
      key: ({ id }) => id,
      write: ({ id }, appName) =>
        this.api.deleteContact(appName, id).pipe(map(() => Page.deleteContactSuccess({ id }))),
      failure: Page.deleteContactFailure,
    }),
  );

  readonly openSelectedNotes$ = createEffect(() =>
    this.selectedOn(Page.openSelectedContactNotes).pipe(map((contact) => Page.openNotesModal({ contact }))),
  );

  readonly openNotesModal$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Page.openNotesModal),
      exhaustMap(({ contact }) =>
        this.overlays
          .openModal({
            component: () => import('../ui/notes-modal.component').then((m) => m.UserBusinessCardsNotesModalComponent),
            inputs: { contact: { ...contact, notes: this.unsavedNotes.get(contact.id) ?? contact.notes } },
            label: 'USER_BUSINESS_CARDS_NOTES_MODAL_TITLE',
          })
          .pipe(
            filter(Boolean),
            map((update) => Page.updateContact({ id: contact.id, update })),
            takeUntil(this.loginEnded$),
          ),
      ),
    ),
  );

  /** A second save is no repeat of the first, so each contact's saves are sent in turn, for as long as the login lasts. */
  readonly updateContact$ = createEffect(() =>
    this.loginEnded$.pipe(
      startWith(null),
      switchMap(() =>
        this.actions$.pipe(
          ofType(Page.updateContact),
          tap(({ id, update }) => this.unsavedNotes.set(id, update.notes)),
          groupBy(({ id }) => id),
          mergeMap(concatMap(({ id, update }) => this.saveNotes(id, update.notes))),
        ),
      ),
    ),
  );

  private saveNotes(id: number, notes: string) {
    return this.api.updateContact(this.appName(), id, { notes }).pipe(
      map((contact) => {
        if (this.unsavedNotes.get(id) === notes) this.unsavedNotes.delete(id);
        return Page.updateContactSuccess({ contact });
      }),
      catchError((error: unknown) => {
        this.toastService.errorUnlessAnnounced(error);
        return of(Page.updateContactFailure({ error }));
      }),
    );
  }

  private selectedOn(action: ActionCreator) {
    return this.actions$.pipe(
      ofType(action),
      map(() => this.selected()),
      filter(Boolean),
    );
  }
}
