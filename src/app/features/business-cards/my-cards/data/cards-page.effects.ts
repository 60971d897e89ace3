import { inject, Injectable, type Signal } from '@angular/core';
import type { TablePage } from '@core/api/http/api.model';
import type { BusinessCardEvent } from '@core/api/models/realtime.model';
import { TranslatedLiveAnnouncerService } from '@core/app/i18n/translated-live-announcer.service';
import { readLatest } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { sendOrFind } from '@core/data/writing/send-or-find';
import { write } from '@core/data/writing/write';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS, USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { UserProfileApiActions } from '@features/account/data/profile/user-profile.actions';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { defer, exhaustMap, filter, map, mergeMap, of, startWith, switchMap, takeUntil, type Observable } from 'rxjs';
import type { BusinessCardRequest } from '../../data/business-card.model';
import { BusinessCardsActions, UserBusinessCardsEditPageActions as Edit } from '../../data/business-cards.actions';
import { businessCardsFeature } from '../../data/business-cards.reducer';
import { nameParams } from '../../data/name-params';
import { PAGE_SIZE, type OffsetList } from '../../data/offset-list';
import { QrScannerModalService } from '../../qr/data/qr-scanner-modal.service';
import { UserBusinessCardsPageActions as Page } from './cards-page.actions';
import { UserBusinessCardsApiService } from './user-business-cards-api.service';
import { userBusinessCardsFeature } from './user-business-cards.reducer';

/** Loads the requests and the contacts, accepts and declines requests, and scans cards. */
@Injectable()
export class UserBusinessCardsPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly ably = inject(AblyMessagingService);
  private readonly announcer = inject(TranslatedLiveAnnouncerService);
  private readonly api = inject(UserBusinessCardsApiService);
  private readonly scanner = inject(QrScannerModalService);
  private readonly store = inject(Store);

  private readonly ownCard = this.store.selectSignal(businessCardsFeature.selectBusinessCardsState);
  private readonly requests = this.store.selectSignal(userBusinessCardsFeature.selectRequests);
  private readonly contacts = this.store.selectSignal(userBusinessCardsFeature.selectContacts);

  readonly fetchMissingCardData$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Page.enterPage, Edit.enterPage),
      // Also emits after each save of the profile, because the save removes the card's links from the store.
      switchMap((entry) =>
        this.actions$.pipe(
          ofType(UserProfileApiActions.updateProfileSuccess, UserProfileApiActions.updateProfileFailure),
          startWith(entry),
          takeUntil(this.actions$.pipe(ofType(Page.leavePage, Edit.leavePage))),
        ),
      ),
      mergeMap(({ type }) => [
        // On the edit page, `UserBusinessCardsEditEffects` loads the design instead.
        ...(this.ownCard().design || type === Edit.enterPage.type ? [] : [BusinessCardsActions.getMyCardDesign()]),
        ...(this.ownCard().socialInfo ? [] : [BusinessCardsActions.getSocialInfo()]),
      ]),
    ),
  );

  /**
   * Loads the contact requests. Reloads them when a new one arrives, so that the user finds it after a tap on its
   * notification.
   */
  readonly syncRequests$ = createEffect(() =>
    readLive({
      on: [Page.enterPage],
      until: [Page.leavePage],
      changes: () => this.ably.getPrivateEventStream<BusinessCardEvent>('business_card_request_sent'),
      read: (_, appName) =>
        this.reloadRows(this.requests, (page) => this.api.getRequests(appName, page)).pipe(
          map((response) => Page.requestsRead({ response })),
        ),
      failure: Page.getRequestsFailure,
    }),
  );

  /** Loads the contacts, and reloads them when somebody accepts the user's request. */
  readonly syncContacts$ = createEffect(() =>
    readLive({
      on: [Page.enterPage],
      until: [Page.leavePage],
      changes: () => this.ably.getPrivateEventStream<BusinessCardEvent>('business_card_request_accepted'),
      read: (_, appName) =>
        this.reloadRows(this.contacts, (page) => {
          const { search, ordering } = this.contacts();
          return this.api.getContacts(appName, { ...page, search, ordering });
        }).pipe(map((response) => Page.contactsRead({ response }))),
      failure: Page.getContactsFailure,
    }),
  );

  /**
   * If a page of contact requests is loading while a request is accepted or declined, refetches the page, because its
   * old offset would skip a request. Scanning a person's code accepts their request, too.
   */
  readonly refetchRequests$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Page.acceptRequestSuccess, Page.declineRequestSuccess, Page.processScanResultSuccess),
      filter(() => this.requests().loading),
      map(() => Page.getRequests()),
    ),
  );

  readonly refetchContacts$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Page.setContactsSearch, Page.setContactsOrdering, Page.deleteContactSuccess),
      filter(({ type }) => type !== Page.deleteContactSuccess.type || this.contacts().loading),
      map(() => Page.getContacts()),
    ),
  );

  readonly getRequests$ = createEffect(() =>
    readLatest({
      on: [Page.getRequests],
      until: [Page.leavePage],
      read: (_, appName) =>
        this.api
          .getRequests(appName, { offset: this.requests().offset, limit: PAGE_SIZE })
          .pipe(map((response) => Page.getRequestsSuccess({ response }))),
      failure: Page.getRequestsFailure,
    }),
  );

  readonly getContacts$ = createEffect(() =>
    readLatest({
      on: [Page.getContacts],
      until: [Page.leavePage],
      read: (_, appName) => {
        const { offset, search, ordering } = this.contacts();
        return this.api
          .getContacts(appName, { offset, limit: PAGE_SIZE, search, ordering })
          .pipe(map((response) => Page.getContactsSuccess({ response })));
      },
      failure: Page.getContactsFailure,
    }),
  );

  readonly endSearch$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Page.toggleContactsSearching),
      filter(() => !this.contacts().searching && !!this.contacts().search),
      map(() => Page.setContactsSearch({ search: null })),
    ),
  );

  /**
   * Accepts and declines in one effect, so that `write` ignores "Decline" while the same request is being accepted, and
   * vice versa.
   */
  readonly answerRequest$ = createEffect(() =>
    write({
      on: [Page.acceptRequest, Page.declineRequest],
      key: ({ request }) => request.id,
      send: ({ type, request }, appName) =>
        type === Page.acceptRequest.type
          ? sendOrFind(this.api.acceptRequest(appName, request.id), this.api.findContact(appName, request)).pipe(
              map((contact) => Page.acceptRequestSuccess({ request: contact })),
            )
          : sendOrFind(this.api.declineRequest(appName, request.id), this.findDeclined(appName, request)).pipe(
              map(() => Page.declineRequestSuccess({ request })),
            ),
      failure: (failure, { type }) =>
        type === Page.acceptRequest.type ? Page.acceptRequestFailure(failure) : Page.declineRequestFailure(failure),
    }),
  );

  /** Tells screen reader users that the request's sender is now a contact. Other users see the new card in the list. */
  readonly announceContact$ = createSideEffect([Page.acceptRequestSuccess], ({ request }) =>
    this.announcer.announce('BUSINESS_CARDS_SCAN_SUCCESS_ALERT_MESSAGE', {
      translateParams: nameParams(request.card.profile),
    }),
  );

  readonly viewProfile$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Page.viewProfileRequest),
      map(({ request }) =>
        NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.person, request.card.profile.id] }),
      ),
    ),
  );

  readonly goToEditPage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Page.goToEditPage),
      map(() => NavigationActions.goToAppUserPage({ urlSegments: [USER_ROUTE_PATHS.businessCards, 'edit'] })),
    ),
  );

  readonly openScanner$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Page.openScanner),
      exhaustMap(() => this.scanner.openQrScannerModal().pipe(takeUntil(this.actions$.pipe(ofType(Page.leavePage))))),
      map((result) => Page.processScanResult({ result })),
    ),
  );

  readonly processScanResult$ = createEffect(() =>
    write({
      on: [Page.processScanResult],
      // Each scan has its own key. With the scanned code as the key, `write` would drop a second scan of the same code
      // while the first scan is pending.
      key: (scan) => scan,
      send: ({ result }, appName) =>
        this.api.processScan(appName, result).pipe(map((request) => Page.processScanResultSuccess({ request }))),
      failure: (failure, { result }) => Page.processScanResultFailure({ ...failure, result }),
      suppressErrorToast: true,
    }),
  );

  readonly scanAlert$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Page.processScanResultSuccess, Page.processScanResultFailure),
      mergeMap((action) =>
        'request' in action
          ? this.scanner.showSuccess(action.request.card.profile, {
              title: 'BUSINESS_CARDS_SCAN_SUCCESS_ALERT_TITLE',
              message: 'BUSINESS_CARDS_SCAN_SUCCESS_ALERT_MESSAGE',
              confirmText: 'BUSINESS_CARDS_SCAN_SUCCESS_ALERT_DISMISS',
            })
          : this.scanner
              .showFailure(action.error, {
                title: 'BUSINESS_CARDS_SCAN_FAILURE_ALERT_TITLE',
                message: 'BUSINESS_CARDS_SCAN_FAILURE_ALERT_MESSAGE',
                confirmText: 'BUSINESS_CARDS_SCAN_FAILURE_ALERT_DISMISS',
              })
              .pipe(map(() => Page.processScanResult({ result: action.result }))),
      ),
    ),
  );

  private findDeclined(appName: string, request: BusinessCardRequest): Observable<true | undefined> {
    const limit = Math.max(PAGE_SIZE, this.requests().rows.length);
    return this.api
      .getRequests(appName, { offset: 0, limit })
      .pipe(map(({ results }) => !results.some(({ id }) => id === request.id) || undefined));
  }

  /**
   * Reloads as many rows as the list has. If the list changes during the request, ignores the response and reloads the
   * rows again. The outdated response would bring back a contact request that was just processed, or remove rows that
   * were just loaded.
   */
  private reloadRows(
    list: Signal<OffsetList<BusinessCardRequest>>,
    read: (page: { offset: number; limit: number }) => Observable<TablePage<BusinessCardRequest>>,
  ): Observable<TablePage<BusinessCardRequest>> {
    return defer(() => {
      const rowsBefore = list().rows;
      return read({ offset: 0, limit: Math.max(PAGE_SIZE, rowsBefore.length) }).pipe(
        switchMap((response) => (list().rows === rowsBefore ? of(response) : this.reloadRows(list, read))),
      );
    });
  }
}
