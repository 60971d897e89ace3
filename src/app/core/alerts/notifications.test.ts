import { TestBed } from '@angular/core/testing';
import type { NotificationRecord } from '@core/api/models/alert.model';
import { AuthInterceptorActions } from '@core/authentication/auth-interceptor.actions';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { SoundService } from '@core/device/sound/sound.service';
import { NotificationsActions } from '@core/overlays/notifications/notifications.actions';
import { notificationsFeature } from '@core/overlays/notifications/notifications.reducer';
import { NotificationsService } from '@core/overlays/notifications/notifications.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { FirstRenderService } from '@core/routing/first-render.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { Actions, ofType } from '@ngrx/effects';
import { setUpStore } from '@testing/store-test-bed';
import { of } from 'rxjs';
import { afterEach, expect, test, vi } from 'vitest';
import { provideNotifications } from './notifications.providers';

function setUp() {
  const play = vi.fn();
  const firstRender = { provide: FirstRenderService, useValue: { settled$: of(true) } };
  const store = setUpStore(provideNotifications(), firstRender, { provide: SoundService, useValue: { play } });
  return { ...store, play, cards: TestBed.inject(NotificationsService), toast: TestBed.inject(ToastService) };
}

afterEach(() => void vi.useRealTimers());

test('each card closes after its own duration, and a second card with the same id is ignored', () => {
  vi.useFakeTimers();
  const { cards, toast, toasts } = setUp();
  cards.createNotification({ id: 'a', message: 'stays', duration: 0 });
  cards.createNotification({ id: 'a', message: 'twin', duration: 0 });
  toast.notify('first');
  vi.advanceTimersByTime(4000);
  toast.notify('second');

  vi.advanceTimersByTime(2000);
  expect(toasts()).toEqual(['stays', 'second']);
  vi.advanceTimersByTime(4000);
  expect(toasts()).toEqual(['stays']);
});

test('equal errors within 3 seconds show one toast, and a later error shows its own', () => {
  vi.useFakeTimers();
  const { toast, toasts, read, dispatch } = setUp();
  toast.error('offline');
  vi.advanceTimersByTime(1000);
  toast.error('offline');
  toast.error('refused');
  expect(toasts()).toEqual(['offline', 'refused']);

  for (const { id } of read(notificationsFeature.selectAll)) dispatch(NotificationsActions.dismissNotification({ id }));
  toast.error('refused');
  expect(toasts()).toEqual(['refused']);

  vi.advanceTimersByTime(5900);
  toast.error('refused');
  vi.advanceTimersByTime(1000);
  expect(toasts()).toEqual(['refused']);
});

test.each([
  [undefined, 1],
  ['sound_notifications', 1],
  ['silent_notifications', 0],
  ['no_notifications', 0],
])('with the preference %s, a card is shown with %i sounds, and a toast without any', (preference, sounds) => {
  const { cards, toast, toasts, dispatch, play } = setUp();
  const authenticatedPerson = preference && ({ in_app_notification_preference: preference } as AuthenticatedPerson);
  if (authenticatedPerson) dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }));

  cards.createNotification({ message: 'card' });
  toast.success('toast');

  expect(toasts()).toEqual(['card', 'toast']);
  expect(play).toHaveBeenCalledTimes(sounds);
});

test('the end of the login closes personal cards, but not the toast that reports it', () => {
  const { cards, toast, toasts, dispatch } = setUp();
  cards.createAlertsDigestNotification(2);
  toast.error('expired');
  dispatch(AuthInterceptorActions.refreshTokenFailure({ error: null }));
  expect(toasts()).toEqual(['expired']);
});

test('only the last three server notifications stay visible, next to all other cards', () => {
  const { cards, toast, toasts } = setUp();
  toast.error('lost');
  for (const id of [1, 2, 3, 4, 5])
    cards.createApiDrivenNotification({ id, message: `<p>${id}</p>` } as NotificationRecord);
  expect(toasts()).toEqual(['lost', ['3'], ['4'], ['5']]);
});

test.each([
  [{ status: 400, error: { non_field_errors: ['a', 'b'] } }, 'HTTP_RESPONSE_MESSAGE_400', 'a,b'],
  [{ status: 403, error: { non_field_errors: 'one' } }, 'HTTP_RESPONSE_MESSAGE_403', 'one'],
  [{ status: 404, error: { non_field_errors: [] } }, undefined, ''],
  [{ status: 502, error: null }, undefined, 'ERROR_SOMETHING_WENT_WRONG'],
])('the error toast shows the status and message of %j', (response, title, message) => {
  const { toast, read } = setUp();
  toast.errorFromHttp(response);
  expect(read(notificationsFeature.selectAll)).toMatchObject([{ title, message }]);
});

test('of two tapped server notifications, only the last one opens, even before it is marked as read', () => {
  const { dispatch, respond, respondWithError, toasts } = setUp();
  const opened: unknown[] = [];
  TestBed.inject(Actions)
    .pipe(ofType(NavigationActions.goToPage))
    .subscribe(({ urlSegments, extras }) => opened.push([urlSegments, extras?.queryParams]));

  for (const id of ['1', '2'])
    dispatch(NotificationsActions.apiDrivenNotificationActioned({ id, canMarkAsRead: true }));
  for (const id of ['2', '1']) respond(`/${id}/deeplink/`, { deeplink: `/demo/people/${id}?tab=a&tab=b` });

  expect(opened).toEqual([[['/demo/people/2'], { tab: 'b' }]]);
  respond('/1/read/');
  respondWithError('/2/read/');
  expect(toasts()).toEqual([]);
});
