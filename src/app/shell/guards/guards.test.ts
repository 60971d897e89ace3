import { provideLocationMocks } from '@angular/common/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router, withRouterConfig, type CanActivateFn } from '@angular/router';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { initialiseSidebar } from '@features/meetings/data/meeting-sidebar.action';
import { Actions, ofType } from '@ngrx/effects';
import { provideStore } from '@ngrx/store';
import { sequentialGuard } from '@shell/guards/sequential.guard';
import { Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { badgesGuard, businessCardsGuard, meetingBookingGuard } from './feature.guards';

function setUp(guard: CanActivateFn, appSettings = {}, authenticatedPerson = {}) {
  const error = vi.fn();
  const pages = [
    { path: 'guarded', canActivate: [guard], children: [] },
    { path: '**', children: [] },
  ];
  TestBed.configureTestingModule({
    providers: [
      provideRouter(
        [{ path: '', children: [{ path: ':appName', children: pages }] }],
        withRouterConfig({ paramsInheritanceStrategy: 'always' }),
      ),
      provideLocationMocks(),
      provideStore({ appCore: () => ({ appSettings }), authentication: () => ({ authenticatedPerson }) }),
      { provide: ToastService, useValue: { error } },
    ],
  });
  return { router: TestBed.inject(Router), error };
}

it('sequentialGuard calls each guard only after the previous one has allowed the navigation', async () => {
  const slow = new Subject<boolean>();
  const second = vi.fn(() => false);
  const third = vi.fn(() => true);
  const { router } = setUp(sequentialGuard(() => slow, second, third));

  const navigation = router.navigateByUrl('/demo/guarded');
  await expect.poll(() => slow.observed).toBe(true);
  expect(second).not.toHaveBeenCalled();
  slow.next(true);

  expect(await navigation).toBe(false);
  expect(third).not.toHaveBeenCalled();
});

const CARDS = { business_cards_enabled: true, can_exchange_business_cards: true };
const MEETINGS = { meeting_booking_enabled: true, meeting_booking_allowed: true };
const BOOKING = { mbookings_enabled: true };

it.each([
  { guard: badgesGuard, settings: { badges_enabled: true }, ends: '/demo/guarded' },
  { guard: badgesGuard, ends: '/demo/home' },
  { guard: badgesGuard, from: '/other/home', ends: '/demo' },
  { guard: businessCardsGuard, person: CARDS, ends: '/demo/guarded' },
  { guard: businessCardsGuard, person: { ...CARDS, can_exchange_business_cards: false }, ends: '/demo', toasts: 1 },
  { guard: meetingBookingGuard, settings: BOOKING, person: MEETINGS, ends: '/demo/guarded', sidebars: 1 },
  { guard: meetingBookingGuard, person: MEETINGS, ends: '/demo', toasts: 1 },
  {
    guard: meetingBookingGuard,
    settings: BOOKING,
    person: { meeting_booking_enabled: true },
    ends: '/demo',
    toasts: 1,
  },
])('$guard.name, case %#, leads to $ends', async ({ guard, settings, person, from, ends, toasts, sidebars }) => {
  const { router, error } = setUp(guard, settings, person);
  const sidebar = vi.fn();
  TestBed.inject(Actions).pipe(ofType(initialiseSidebar)).subscribe(sidebar);

  await router.navigateByUrl(from ?? '/demo/home');
  await router.navigateByUrl('/demo/guarded');

  expect(router.url).toBe(ends);
  expect(error).toHaveBeenCalledTimes(toasts ?? 0);
  expect(sidebar).toHaveBeenCalledTimes(sidebars ?? 0);
});
