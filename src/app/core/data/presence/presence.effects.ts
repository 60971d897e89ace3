import { ApplicationRef, inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { isPublicPage, hasPagePath } from '@core/authentication/requested-url';
import { DeviceService } from '@core/device/native/device.service';
import { environment } from '@environments/environment';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import {
  catchError,
  defer,
  distinctUntilChanged,
  EMPTY,
  exhaustMap,
  filter,
  map,
  NEVER,
  race,
  startWith,
  switchMap,
  take,
  takeUntil,
  timer,
} from 'rxjs';
import { RealtimeApiActions } from '../realtime/realtime.actions';
import { FirebaseService } from './firebase.service';

/** Keeps this device's presence entry fresh while a user with access to the event is logged in. */
@Injectable()
export class PresenceEffects {
  private readonly actions$ = inject(Actions);
  private readonly application = inject(ApplicationRef);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly device = inject(DeviceService);
  private readonly readRetry = inject(ReadRetryService);
  private readonly firebase = inject(FirebaseService);
  private readonly router = inject(Router);

  readonly followAccess$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      filter(() => this.firebase.isConfigured),
      switchMap(() => this.authentication.hasAppAccessAndAuthenticated()),
      switchMap((hasAccess) => {
        if (hasAccess) return this.signIn();
        this.firebase.signOut().catch(console.warn);
        return [RealtimeApiActions.firebaseSignOut()];
      }),
    ),
  );

  readonly updateFirebase$ = createEffect(() =>
    this.actions$.pipe(
      ofType(RealtimeApiActions.initialiseFirebaseSuccess, RealtimeApiActions.refreshFirebaseSuccess),
      switchMap(() =>
        timer(0, environment.firebase.refreshInterval).pipe(
          map(() => this.device.getDeviceId()),
          filter(Boolean),
          // While offline, the client would queue each write, so no second write starts while the first is pending.
          exhaustMap((deviceId) => this.writePresence(deviceId)),
          takeUntil(this.actions$.pipe(ofType(RealtimeApiActions.firebaseSignOut))),
        ),
      ),
    ),
  );

  /**
   * Signs in to the presence database with the token from the user's credentials, and again with each renewed token. A
   * rejected token is not retried. The presence client's code is large, and users don't wait for it. It therefore loads
   * only when the app is stable, or when a page has opened that isn't public. The login page, for example, is public.
   */
  private signIn() {
    const opened$ = this.router.events.pipe(
      startWith(undefined),
      map(() => this.router.parseUrl(this.router.url)),
      filter((url) => hasPagePath(url) && !isPublicPage(url)),
    );
    return race(this.application.whenStable(), opened$).pipe(
      take(1),
      switchMap(() => this.authentication.getUserAuthInfo()),
      map((login) => login?.auth.firebase_token),
      filter(Boolean),
      distinctUntilChanged(),
      switchMap((token, index) =>
        this.readRetry.retryUntilSuccess(
          defer(() => this.firebase.signInWithToken(token)).pipe(
            map(() =>
              index ? RealtimeApiActions.refreshFirebaseSuccess() : RealtimeApiActions.initialiseFirebaseSuccess(),
            ),
          ),
          (error) =>
            index
              ? RealtimeApiActions.refreshFirebaseFailure({ error })
              : RealtimeApiActions.initialiseFirebaseFailure({ error }),
          (error, failures) => (isTokenRejected(error) ? NEVER : this.readRetry.nextAttempt(error, failures)),
        ),
      ),
    );
  }

  private writePresence(deviceId: string) {
    return defer(() => this.firebase.updatePresence(deviceId)).pipe(
      map(() => RealtimeApiActions.presenceUpdate()),
      catchError((error: unknown) => {
        console.warn('A presence write failed.', error);
        return EMPTY;
      }),
    );
  }
}

function isTokenRejected(error: unknown): boolean {
  return error instanceof Error && 'code' in error && error.code === 'auth/invalid-custom-token';
}
