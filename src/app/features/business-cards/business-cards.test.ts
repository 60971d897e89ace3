import { TestBed } from '@angular/core/testing';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { FilesService } from '@core/device/native/files.service';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { exchangeBusinessCard } from '@core/people/contact.actions';
import { UserProfileApiActions } from '@features/account/data/profile/user-profile.actions';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import { setUpStore } from '@testing/store-test-bed';
import { lastValueFrom, Subject, toArray } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { provideBusinessCards } from './business-cards.providers';
import type { BusinessCardRequest } from './data/business-card.model';
import { UserBusinessCardsEditPageActions as Edit } from './data/business-cards.actions';
import { BusinessCardsEffects } from './data/business-cards.effects';
import { businessCardsFeature } from './data/business-cards.reducer';
import { injectExchangeDrafts } from './data/exchange-drafts';
import { UserBusinessCardsPageActions as Page } from './my-cards/data/cards-page.actions';
import { UserBusinessCardsPageEffects } from './my-cards/data/cards-page.effects';
import { injectContactDrafts } from './my-cards/data/contact-drafts';
import { UserBusinessCardsContactEffects } from './my-cards/data/contact.effects';
import { normaliseDesign, injectCardDraft } from './my-cards/data/edit-form';
import { UserBusinessCardsEditEffects } from './my-cards/data/edit.effects';
import { userBusinessCardsFeature } from './my-cards/data/user-business-cards.reducer';
import { QrScannerModalService } from './qr/data/qr-scanner-modal.service';

beforeEach(() => {
  sessionStorage.clear();
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

const REQUESTS = 'state=submitted';
const CONTACTS = 'state_in=';
const ERROR_TOAST = 'TOAST_WARN_MESSAGE_DEFAULT';

const exchange = (id: number) =>
  ({ id, notes: '', card: { profile: { first_name: 'Tom', last_name: 'Lind' } } }) as BusinessCardRequest;
const pageOf = (first: number, length: number, count = length) => ({
  count,
  next: length < count ? `https://api.example/?limit=10&offset=${length}` : null,
  results: Array.from({ length }, (_, index) => exchange(first + index)),
});

function enterPage(...providers: Parameters<typeof setUpStore>) {
  const store = setUpStore(
    provideBusinessCards(),
    provideState(userBusinessCardsFeature),
    provideEffects(
      BusinessCardsEffects,
      UserBusinessCardsPageEffects,
      UserBusinessCardsContactEffects,
      UserBusinessCardsEditEffects,
    ),
    ...providers,
  );
  store.dispatch(Page.enterPage({}));
  return { ...store, page: () => store.read(userBusinessCardsFeature.selectPage) };
}

describe("the user's card", () => {
  it('refetches its links after a profile save, even a failed one', () => {
    const { respond, dispatch, read } = enterPage();
    respond('/me/my-card/', { background: 'teal' });
    respond('/social-info/', []);

    dispatch(UserProfileApiActions.updateProfileFailure({ error: null }));
    expect(read(businessCardsFeature.selectBusinessCardsState)).toMatchObject({
      design: { background: 'teal' },
      socialInfo: null,
    });
    respond('/social-info/', []);
  });

  it("merges the user's changes into the server's latest design, and keeps later changes as a draft", () => {
    const { respond, dispatch, read, request } = enterPage();
    const draft = TestBed.runInInjectionContext(injectCardDraft);
    const stored = normaliseDesign({ background: 'navy' } as BusinessCardDesign);
    respond('/me/my-card/', stored);
    draft.set('own', { ...stored, background: 'teal' }, stored);
    dispatch(Edit.saveMyCard());
    respond('/me/my-card/', { ...stored, company_logo: '/new.png' });

    const sent = { ...stored, background: 'teal', company_logo: '/new.png' };
    const save = request('/me/my-card/');
    expect(save.request.body).toEqual(sent);
    draft.set('own', { ...sent, background: 'red' });
    save.flush(sent);
    expect(read(businessCardsFeature.selectDesign)).toEqual(sent);
    expect(draft.changedFields('own')).toEqual({ background: 'red' });
  });

  it('is sent with one message after the other, and a failed message stays as a draft', () => {
    const { respond, dispatch, request, respondWithError } = enterPage();
    const drafts = TestBed.runInInjectionContext(injectExchangeDrafts);
    drafts.set(7, 'Lunch?', '');
    for (const message of ['Hello', 'Lunch?', 'Lunch?']) dispatch(exchangeBusinessCard({ personId: 7, message }));
    respond('/peoples/7/exchange-cards/');
    respondWithError('/peoples/7/exchange-cards/');
    expect(drafts.get(7)).toBe('Lunch?');

    dispatch(exchangeBusinessCard({ personId: 7, message: 'Lunch?' }));
    dispatch(exchangeBusinessCard({ personId: 8, message: '', isCompany: true }));
    const retry = request('/peoples/7/exchange-cards/');
    expect(retry.request.serializeBody()).toBe('{"message":"Lunch?"}');
    retry.flush({});
    expect(drafts.get(7)).toBeUndefined();
    expect(request('/peoples/8/exchange-cards/').request.body).toEqual({ message: '', is_company: true });
  });
});

describe('requests and contacts', () => {
  it('accepts or declines each request once, and skips no row of a page that loads meanwhile', () => {
    const { respond, dispatch, page, respondWithError, requests, toasts } = enterPage();
    respond(REQUESTS, pageOf(1, 10, 11));
    respond(CONTACTS, pageOf(2, 1));

    dispatch(Page.getRequests());
    for (const id of [1, 1, 2, 3]) dispatch(Page.acceptRequest({ request: exchange(id) }));
    for (const id of [1, 4]) dispatch(Page.declineRequest({ request: exchange(id) }));
    expect(requests('/1/decline/')).toEqual([]);
    respond('/1/accept/', exchange(1));
    respond('/2/accept/', exchange(2));
    respondWithError('/3/accept/');
    respond('/4/decline/');
    respond(`offset=7&limit=10&${REQUESTS}`, { ...pageOf(11, 1), count: 8 });
    dispatch(Page.declineRequest({ request: exchange(5) }));
    respond('/5/decline/');

    expect(page().requests).toMatchObject({ offset: 0, total: 7, rows: [3, 6, 7, 8, 9, 10, 11].map(exchange) });
    expect(page().contacts).toMatchObject({ total: 2, rows: [1, 2].map(exchange) });
    expect(toasts()).toEqual([ERROR_TOAST]);

    dispatch(Page.processScanResult({ result: 'a code' }));
    respond('/scan/', exchange(6));
    expect(page()).toMatchObject({ requests: { total: 6 }, contacts: { total: 3 } });
  });

  it('reloads both lists when a request arrives or is accepted, and selects the first contact', () => {
    const changes$ = new Subject<object>();
    const { respond, dispatch, page } = enterPage({
      provide: AblyMessagingService,
      useValue: { getPrivateEventStream: () => changes$ },
    });
    respond(REQUESTS, pageOf(1, 0));
    respond(CONTACTS, pageOf(1, 0));
    changes$.next({});
    vi.advanceTimersByTime(500);
    respond(REQUESTS, pageOf(1, 1));
    respond(CONTACTS, pageOf(2, 1));
    expect(page().contacts).toMatchObject({ total: 1, selected: 2 });

    dispatch(Page.acceptRequest({ request: exchange(1) }));
    respond('/1/accept/', exchange(1));
    expect(page()).toMatchObject({ requests: { total: 0, rows: [] }, contacts: { total: 2, selected: 2 } });
  });

  it('deletes the selected contact once despite two taps, and skips no contact on the next page', () => {
    const confirmed$ = new Subject<true>();
    const { respond, dispatch, page, requests } = enterPage({
      provide: DialogService,
      useValue: { showConfirm: () => confirmed$ },
    });
    respond(CONTACTS, pageOf(1, 10, 14));

    dispatch(Page.deleteSelectedContact());
    dispatch(Page.deleteSelectedContact());
    expect(page().contacts.selected).toBe(2);
    confirmed$.next(true);
    respond('/requests/1/');
    dispatch(Page.getContacts());

    expect(requests('offset=9&limit=10&search=&state_in=accepted,returned&ordering=')).toHaveLength(1);
  });

  it('saves notes in order even after the page is closed, which cancels the requests for lists', () => {
    const { respond, dispatch, requests } = enterPage();
    const drafts = TestBed.runInInjectionContext(injectContactDrafts);
    const save = (notes: string) => {
      drafts.set(1, { notes }, { notes: '' });
      dispatch(Page.updateContact({ id: 1, contact: exchange(1), update: { notes } }));
    };
    const respondToSave = (notes: string) => {
      respond('search=Tom%20Lind', pageOf(1, 1));
      respond('/requests/1/', { ...exchange(1), notes });
    };
    save('first');
    save('second');
    dispatch(Page.leavePage());
    expect(requests('search=&')).toEqual([]);
    respondToSave('second');
    respondToSave('second');
    expect(drafts.get(1)).toBeUndefined();
  });

  it('reports a download that could not be saved', async () => {
    const { dispatch, request, toasts } = enterPage({
      provide: FilesService,
      useValue: { downloadFile: () => Promise.reject(new Error('Full')) },
    });
    dispatch(Page.downloadAllContacts());
    request('/download/').flush(new Blob());

    await vi.waitFor(() => expect(toasts()).toEqual([ERROR_TOAST]));
  });
});

it.each([
  { code: undefined, texts: ['ABC'], toastTexts: [] },
  { code: 'OS-PLUG-BARC-0006', texts: [], toastTexts: [] },
  { code: 'OS-PLUG-BARC-0007', texts: [], toastTexts: ['QR_SCANNER_MODAL_CAMERA_SHUT_1'] },
])('a native scan with the error $code returns $texts', async ({ code, texts, toastTexts }) => {
  const scanBarcode = () =>
    code ? Promise.reject(Object.assign(new Error(), { code })) : Promise.resolve({ ScanResult: 'ABC' });
  const barcodeScanner = { CapacitorBarcodeScanner: { scanBarcode }, CapacitorBarcodeScannerTypeHint: {} };
  const { toasts } = setUpStore({ provide: NativeBridgeService, useValue: { isNative: true, barcodeScanner } });

  expect(await lastValueFrom(TestBed.inject(QrScannerModalService).openQrScannerModal().pipe(toArray()))).toEqual(
    texts,
  );
  expect(toasts()).toEqual(toastTexts);
});
