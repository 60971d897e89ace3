import { inject, Injectable } from '@angular/core';
import { readLatest } from '@core/data/loading/read-latest';
import { write } from '@core/data/writing/write';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { exhaustMap, filter, map, mergeMap, takeUntil } from 'rxjs';
import { PAGE_SIZE } from '../../data/offset-list';
import { QrScannerModalService } from '../../qr/data/qr-scanner-modal.service';
import { BadgeApiService } from './badge-api.service';
import { UserBadgeContactsPageActions as Page } from './badge-contacts.actions';
import { userBadgeContactsFeature } from './badge-contacts.reducer';

@Injectable()
export class UserBadgeContactsEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(BadgeApiService);
  private readonly scanner = inject(QrScannerModalService);
  private readonly state = inject(Store).selectSignal(userBadgeContactsFeature.selectUserBadgeContactsState);

  /**
   * Reloads the list after a search or a change of the sort order. If a contact is deleted while a page of the list is
   * loading, refetches that page, because its old offset would skip a contact.
   */
  readonly refetchContacts$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Page.submitSearch, Page.setOrder, Page.deleteContactSuccess),
      filter(({ type }) => type !== Page.deleteContactSuccess.type || this.state().loading),
      map(() => Page.getContacts()),
    ),
  );

  readonly getContacts$ = createEffect(() =>
    readLatest({
      on: [Page.getContacts],
      until: [Page.leavePage],
      read: (_, appName) => {
        const { search, offset, order } = this.state();
        return this.api
          .getContacts(appName, { search, offset, limit: PAGE_SIZE, ordering: order })
          .pipe(map((response) => Page.getContactsSuccess({ response })));
      },
      failure: Page.getContactsFailure,
    }),
  );

  readonly openScanModal$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Page.openScanModal),
      exhaustMap(() => this.scanner.openQrScannerModal().pipe(takeUntil(this.actions$.pipe(ofType(Page.leavePage))))),
      map((code) => Page.badgeScanned({ code })),
    ),
  );

  readonly addContact$ = createEffect(() =>
    write({
      on: [Page.badgeScanned],
      // Each scan has its own key. If the key were the code, `write` would drop a second scan of that code while the
      // first is pending.
      key: (scan) => scan,
      send: ({ code }, appName) =>
        this.api.scanBadge(appName, code).pipe(
          mergeMap(({ id }) => this.api.addContact(appName, id)),
          map((person) => Page.addContactSuccess({ person })),
        ),
      failure: (failure, { code }) => Page.addContactFailure({ ...failure, code }),
      suppressErrorToast: true,
    }),
  );

  readonly scanAlert$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Page.addContactSuccess, Page.addContactFailure),
      mergeMap((action) =>
        'person' in action
          ? this.scanner.showSuccess(action.person, {
              title: 'USER_BADGE_CONTACTS_SUCCESS_ALERT_TITLE',
              message: 'USER_BADGE_CONTACTS_SUCCESS_ALERT_MESSAGE',
              confirmText: 'USER_BADGE_CONTACTS_SUCCESS_ALERT_DISMISS',
            })
          : this.scanner
              .showFailure(action.error, {
                title: 'USER_BADGE_CONTACTS_FAILURE_ALERT_TITLE',
                message: 'USER_BADGE_CONTACTS_FAILURE_ALERT_MESSAGE',
                confirmText: 'USER_BADGE_CONTACTS_FAILURE_ALERT_DISMISS',
              })
              .pipe(map(() => Page.badgeScanned({ code: action.code }))),
      ),
    ),
  );

  readonly deleteContact$ = createEffect(() =>
    write({
      on: [Page.deleteContact],
      key: ({ personId }) => personId,
      send: ({ personId }, appName) =>
        this.api.deleteContact(appName, personId).pipe(map(() => Page.deleteContactSuccess({ personId }))),
      failure: Page.deleteContactFailure,
    }),
  );
}
