import { inject } from '@angular/core';
import { Router, type ActivatedRouteSnapshot, type CanActivateFn, type UrlTree } from '@angular/router';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { cancelOrRedirectToApp } from '@core/authentication/cancel-or-redirect-to-app';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { appNameOf } from '@core/routing/app-name-of';
import { initialiseSidebar } from '@features/meetings/data/meeting-sidebar.action';
import { Store } from '@ngrx/store';

// In a route's list of guards, put `authenticatedGuard` before the guards of this file, so that it redirects visitors
// to the login page.

export const badgesGuard: CanActivateFn = (route) => (settings()?.badges_enabled ? true : cancelOrRedirectToApp(route));

export const businessCardsGuard: CanActivateFn = (route) => {
  const user = person();
  return user?.business_cards_enabled && user.can_exchange_business_cards ? true : rejectWithToast(route);
};

export const meetingBookingGuard: CanActivateFn = (route) => {
  const user = person();
  const isAllowed = settings()?.mbookings_enabled && user?.meeting_booking_enabled && user.meeting_booking_allowed;
  if (!isAllowed) return rejectWithToast(route);
  inject(Store).dispatch(initialiseSidebar());
  return true;
};

function settings() {
  return inject(Store).selectSignal(AppCoreSelectors.selectAppSettings)();
}

function person() {
  return inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson)();
}

function rejectWithToast(route: ActivatedRouteSnapshot): UrlTree {
  inject(ToastService).error('AUTHENTICATION_NOT_ALLOWED');
  return inject(Router).createUrlTree(['/', appNameOf(route)]);
}
