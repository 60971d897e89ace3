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
import { injectContactDrafts } from './my-cards/data/contact-drafts';
import { UserBusinessCardsContactEffects } from './my-cards/data/contact.effects';
import { choicesOf, injectCardDraft } from './my-cards/data/edit-form';
import { UserBusinessCardsEditEffects } from './my-cards/data/edit.effects';
import { UserBusinessCardsPageActions as Page } from './my-cards/data/page.actions';
import { UserBusinessCardsPageEffects } from './my-cards/data/page.effects';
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

describe('the own card', () => {
  it('fetches its links again when the profile is saved', () => {
    const { answer, dispatch, read } = enterPage();
    answer('/me/my-card/', { background: 'teal' });
    answer('/social-info/', []);

    dispatch(UserProfileApiActions.updateProfileFailure({ error: null }));
    expect(read(businessCardsFeature.selectBusinessCardsState)).toMatchObject({
      design: { background: 'teal' },
      socialInfo: null,
    });
    answer('/social-info/', []);
  });

  it('is saved as it was chosen here, over what the server has by now, and what is chosen meanwhile stays', () => {
    const { answer, dispatch, read, request } = enterPage();
    const draft = TestBed.runInInjectionContext(injectCardDraft);
    const stored = choicesOf({ background: 'navy' } as BusinessCardDesign);
    answer('/me/my-card/', stored);
    draft.set('own', { ...stored, background: 'teal' }, stored);
    dispatch(Edit.saveMyCard());
    answer('/me/my-card/', { ...stored, company_logo: '/new.png' });

    const sent = { ...stored, background: 'teal', company_logo: '/new.png' };
    const save = request('/me/my-card/');
    expect(save.request.body).toEqual(sent);
    draft.set('own', { ...sent, background: 'red' });
    save.flush(sent);
    expect(read(businessCardsFeature.selectDesign)).toEqual(sent);
    expect(draft.changes('own')).toEqual({ background: 'red' });
  });

  it('goes to each person with its messages in turn, and one that failed is still there', () => {
    const { answer, dispatch, request, refuse } = enterPage();
    const drafts = TestBed.runInInjectionContext(injectExchangeDrafts);
    drafts.set(7, 'Lunch?', '');
    for (const message of ['Hello', 'Lunch?', 'Lunch?']) dispatch(exchangeBusinessCard({ personId: 7, message }));
    answer('/peoples/7/exchange-cards/');
    refuse('/peoples/7/exchange-cards/');
    expect(drafts.get(7)).toBe('Lunch?');

    dispatch(exchangeBusinessCard({ personId: 7, message: 'Lunch?' }));
    dispatch(exchangeBusinessCard({ personId: 8, message: '', isCompany: true }));
    const again = request('/peoples/7/exchange-cards/');
    expect(again.request.serializeBody()).toBe('{"message":"Lunch?"}');
    again.flush({});
    expect(drafts.get(7)).toBeUndefined();
    expect(request('/peoples/8/exchange-cards/').request.body).toEqual({ message: '', is_company: true });
  });
});

describe('requests and contacts', () => {
  it('lets each answer finish, and skips no row of a page that was on its way meanwhile', () => {
    const { answer, dispatch, page, refuse, requests, toasts } = enterPage();
    answer(REQUESTS, pageOf(1, 10, 11));
    answer(CONTACTS, pageOf(2, 1));

    dispatch(Page.getRequests());
    for (const id of [1, 1, 2, 3]) dispatch(Page.acceptRequest({ request: exchange(id) }));
    for (const id of [1, 4]) dispatch(Page.declineRequest({ request: exchange(id) }));
    expect(requests('/1/decline/')).toEqual([]);
    answer('/1/accept/', exchange(1));
    answer('/2/accept/', exchange(2));
    refuse('/3/accept/');
    answer('/4/decline/');
    answer(`offset=7&limit=10&${REQUESTS}`, { ...pageOf(11, 1), count: 8 });
    dispatch(Page.declineRequest({ request: exchange(5) }));
    answer('/5/decline/');

    expect(page().requests).toMatchObject({ offset: 0, total: 7, rows: [3, 6, 7, 8, 9, 10, 11].map(exchange) });
    expect(page().contacts).toMatchObject({ total: 2, rows: [1, 2].map(exchange) });
    expect(toasts()).toEqual([ERROR_TOAST]);

    dispatch(Page.processScanResult({ result: 'a code' }));
    answer('/scan/', exchange(6));
    expect(page()).toMatchObject({ requests: { total: 6 }, contacts: { total: 3 } });
  });

  it('reads both lists again when a request arrives or was accepted, and selects the first contact', () => {
    const news$ = new Subject<object>();
    const { answer, dispatch, page } = enterPage({
      provide: AblyMessagingService,
      useValue: { getPrivateEventStream: () => news$ },
    });
    answer(REQUESTS, pageOf(1, 0));
    answer(CONTACTS, pageOf(1, 0));
    news$.next({});
    vi.advanceTimersByTime(500);
    answer(REQUESTS, pageOf(1, 1));
    answer(CONTACTS, pageOf(2, 1));
    expect(page().contacts).toMatchObject({ total: 1, selected: 2 });

    dispatch(Page.acceptRequest({ request: exchange(1) }));
    answer('/1/accept/', exchange(1));
    expect(page()).toMatchObject({ requests: { total: 0, rows: [] }, contacts: { total: 2, selected: 2 } });
  });

  it('deletes the contact that was selected, once, and skips none on the next page', () => {
    const confirmed$ = new Subject<true>();
    const { answer, dispatch, page, requests } = enterPage({
      provide: DialogService,
      useValue: { showConfirm: () => confirmed$ },
    });
    answer(CONTACTS, pageOf(1, 10, 14));

    dispatch(Page.deleteSelectedContact());
    dispatch(Page.deleteSelectedContact());
    expect(page().contacts.selected).toBe(2);
    confirmed$.next(true);
    answer('/requests/1/');
    dispatch(Page.getContacts());

    expect(requests('offset=9&limit=10&search=&state_in=accepted,returned&ordering=')).toHaveLength(1);
  });

  it('saves notes in the order in which they were written, also after leaving, which cancels the lists', () => {
    const { answer, dispatch, requests } = enterPage();
    const drafts = TestBed.runInInjectionContext(injectContactDrafts);
    const save = (notes: string) => {
      drafts.set(1, { notes }, { notes: '' });
      dispatch(Page.updateContact({ id: 1, contact: exchange(1), update: { notes } }));
    };
    const accept = (notes: string) => {
      answer('search=Tom%20Lind', pageOf(1, 1));
      answer('/requests/1/', { ...exchange(1), notes });
    };
    save('first');
    save('second');
    dispatch(Page.leavePage());
    expect(requests('search=&')).toEqual([]);
    accept('second');
    accept('second');
    expect(drafts.get(1)).toBeUndefined();
  });

  it('tells of a file that could not be saved', async () => {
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
  { code: undefined, texts: ['ABC'], told: [] },
  { code: 'OS-PLUG-BARC-0006', texts: [], told: [] },
  { code: 'OS-PLUG-BARC-0007', texts: [], told: ['QR_SCANNER_MODAL_CAMERA_SHUT_1'] },
])('a native scan that ends with $code gives $texts', async ({ code, texts, told }) => {
  const scanBarcode = () =>
    code ? Promise.reject(Object.assign(new Error(), { code })) : Promise.resolve({ ScanResult: 'ABC' });
  const barcodeScanner = { CapacitorBarcodeScanner: { scanBarcode }, CapacitorBarcodeScannerTypeHint: {} };
  const { toasts } = setUpStore({ provide: NativeBridgeService, useValue: { isNative: true, barcodeScanner } });

  expect(await lastValueFrom(TestBed.inject(QrScannerModalService).openQrScannerModal().pipe(toArray()))).toEqual(
    texts,
  );
  expect(toasts()).toEqual(told);
});
