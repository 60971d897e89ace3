import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { readEach } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { write } from '@core/data/writing/write';
import { WriteQueue } from '@core/data/writing/write-queue';
import { FilesService } from '@core/device/native/files.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { filterNotNull } from '@core/util/streams/filter-not-null';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type ActionCreator } from '@ngrx/store';
import { exhaustMap, filter, map, mergeMap, startWith, takeUntil, tap } from 'rxjs';
import { UserBusinessCardsPageActions as Page } from './cards-page.actions';
import { injectContactDrafts, notesContentOf } from './contact-drafts';
import { UserBusinessCardsApiService } from './user-business-cards-api.service';
import { userBusinessCardsFeature } from './user-business-cards.reducer';

/** Calls, e-mails, downloads, annotates and deletes contacts. */
@Injectable()
export class UserBusinessCardsContactEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(UserBusinessCardsApiService);
  private readonly dialogs = inject(DialogService);
  private readonly files = inject(FilesService);
  private readonly links = inject(UrlUtilityService);
  private readonly overlays = inject(OverlayService);
  private readonly store = inject(Store);
  private readonly drafts = injectContactDrafts();
  private readonly writes = new WriteQueue();

  private readonly selectedContact = this.store.selectSignal(userBusinessCardsFeature.selectContactsSelected);
  private readonly otherContacts = this.store.selectSignal(userBusinessCardsFeature.selectContactsWithoutSelected);
  private readonly loginEnded$ = inject(AuthenticationFacadeService).loginEnded$;

  readonly callSelected$ = createEffect(
    () =>
      this.selectedContactOn(Page.phoneSelectedContact).pipe(
        tap(({ card: { profile } }) => profile.phone && this.links.openPhoneNumber(profile.phone)),
      ),
    { dispatch: false },
  );

  readonly emailSelected$ = createEffect(
    () =>
      this.selectedContactOn(Page.emailSelectedContact).pipe(
        tap(({ card: { profile } }) => profile.email && this.links.openEmail(profile.email)),
      ),
    { dispatch: false },
  );

  readonly downloadSelected$ = createEffect(() =>
    this.selectedContactOn(Page.downloadSelectedContact).pipe(map(({ id }) => Page.downloadContact({ id }))),
  );

  readonly downloadContact$ = createEffect(() =>
    readEach({
      on: [Page.downloadContact],
      key: ({ id }) => id,
      read: ({ id }, appName) =>
        this.writes.afterPendingWrites(this.api.downloadContact(appName, id)).pipe(
          mergeMap((file) => this.files.downloadFile({ file, fileName: 'contact', appName })),
          map(() => Page.downloadContactSuccess({ id })),
        ),
      failure: Page.downloadContactFailure,
      // No automatic retries, because they could save the file long after the tap.
      canTryAgain: false,
    }),
  );

  readonly downloadAllContacts$ = createEffect(() =>
    readEach({
      on: [Page.downloadAllContacts],
      key: ({ type }) => type,
      read: (_, appName) =>
        this.writes.afterPendingWrites(this.api.downloadAllContacts(appName)).pipe(
          mergeMap((file) => this.files.downloadFile({ file, fileName: 'contacts', appName })),
          map(() => Page.downloadAllContactsSuccess()),
        ),
      failure: Page.downloadAllContactsFailure,
      canTryAgain: false,
    }),
  );

  /**
   * Asks for confirmation, and selects another contact without waiting for the answer. Until the user has answered,
   * ignores further taps on the delete button, because they would delete the newly selected contact.
   */
  readonly deleteSelected$ = createEffect(() =>
    this.selectedContactOn(Page.deleteSelectedContact).pipe(
      exhaustMap(({ id }) =>
        this.dialogs.showConfirm({ title: 'CONFIRM_DELETE_TITLE', message: 'CONFIRM_DELETE_MESSAGE' }).pipe(
          map(() => Page.deleteContact({ id })),
          takeUntil(this.actions$.pipe(ofType(Page.leavePage))),
          startWith(
            ...this.otherContacts()
              .slice(0, 1)
              .map((contact) => Page.selectContact({ contact })),
          ),
        ),
      ),
    ),
  );

  readonly deleteContact$ = createEffect(() =>
    write({
      on: [Page.deleteContact],
      key: ({ id }) => id,
      send: ({ id }, appName) =>
        this.api.deleteContact(appName, id).pipe(
          tap(() => this.drafts.delete(id)),
          map(() => Page.deleteContactSuccess({ id })),
        ),
      failure: Page.deleteContactFailure,
    }),
  );

  readonly openSelectedNotes$ = createEffect(() =>
    this.selectedContactOn(Page.openSelectedContactNotes).pipe(map((contact) => Page.openNotesModal({ contact }))),
  );

  readonly openNotesModal$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Page.openNotesModal),
      exhaustMap(({ contact }) =>
        this.overlays
          .openModal({
            component: () => import('../ui/notes-modal.component').then((m) => m.UserBusinessCardsNotesModalComponent),
            inputs: { contact },
            label: 'USER_BUSINESS_CARDS_NOTES_MODAL_TITLE',
          })
          .pipe(
            filter(Boolean),
            map((update) => Page.updateContact({ id: contact.id, contact, update })),
            takeUntil(this.loginEnded$),
          ),
      ),
    ),
  );

  /** Reloads the contact when the user opens its notes, which may have been changed on another device. */
  readonly readContact$ = createEffect(() =>
    readLive({
      on: [Page.openNotesModal],
      until: [Page.leavePage],
      isUnannounced: true,
      read: ({ contact }, appName) =>
        this.writes.readUpToDate(this.api.findContact(appName, contact)).pipe(
          filterNotNull(),
          tap((stored) => this.drafts.rebase(stored.id, notesContentOf(stored))),
          map((stored) => Page.contactRead({ contact: stored })),
        ),
      failure: Page.updateContactFailure,
      suppressErrorToast: true,
    }),
  );

  readonly updateContact$ = createEffect(() =>
    write({
      on: [Page.updateContact],
      key: ({ id }) => id,
      enqueue: 'if changed',
      queue: this.writes,
      send: ({ id, contact }, appName) =>
        this.drafts
          .save(id, {
            read: () => this.api.findContact(appName, contact),
            fallback: contact,
            contentOf: notesContentOf,
            send: (notes) => this.api.updateContact(appName, id, notes),
          })
          .pipe(map((saved) => Page.updateContactSuccess({ contact: saved }))),
      failure: Page.updateContactFailure,
    }),
  );

  private selectedContactOn(action: ActionCreator) {
    return this.actions$.pipe(
      ofType(action),
      map(() => this.selectedContact()),
      filter(Boolean),
    );
  }
}
