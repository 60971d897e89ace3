import { inject, Injectable } from '@angular/core';
import { environment } from '@environments/environment';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { concatLatestFrom } from '@ngrx/operators';
import { catchError, EMPTY, filter, from, map, NEVER, of, switchMap, take, takeUntil, timer } from 'rxjs';
import { AppCoreActions } from '../app-core/app-core.actions';
import { AuthInterceptorActions } from '../authentication/auth-interceptor.actions';
import { AuthenticationFacadeService } from '../authentication/authentication-facade.service';
import { FailedReads } from '../loading/failed-reads.service';
import { DeviceService } from '../native/device.service';
import { RealtimeApiActions } from '../realtime/realtime.actions';
import { filterNotNull } from '../streams/filter-not-null';
import { FirebaseService } from './firebase.service';

/** Keeps this device's presence entry fresh while a user with access is logged in. */
@Injectable()
export class PresenceEffects {
  private readonly actions$ = inject(Actions);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly device = inject(DeviceService);
  private readonly failedReads = inject(FailedReads);
  private readonly firebase = inject(FirebaseService);

  readonly followAccess$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      filter(() => this.firebase.isConfigured),
      switchMap(() => this.authentication.hasAppAccessAndAuthenticated()),
      switchMap((hasAccess) => {
        if (hasAccess) return this.signIn();
        this.firebase.signOut().catch(console.warn);
        return of(RealtimeApiActions.firebaseSignOut());
      }),
    ),
  );

  readonly refreshFirebase$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthInterceptorActions.refreshTokenSuccess),
      concatLatestFrom(() => this.authentication.getUserAuthInfo()),
      // By the time that this is heard, the login may have ended, or its token may have been renewed again.
      filter(([{ basicAuth }, login]) => login?.auth.token === basicAuth.token),
      map(([{ basicAuth }]) => this.firebase.isConfigured && basicAuth.firebase_token),
      filter(Boolean),
      switchMap((token) =>
        from(this.firebase.signInWithToken(token)).pipe(
          map(() => RealtimeApiActions.refreshFirebaseSuccess()),
          catchError((error: unknown) => of(RealtimeApiActions.refreshFirebaseFailure({ error }))),
        ),
      ),
    ),
  );

  readonly updateFirebase$ = createEffect(() =>
    this.actions$.pipe(
      ofType(RealtimeApiActions.initialiseFirebaseSuccess, RealtimeApiActions.refreshFirebaseSuccess),
      switchMap(() =>
        timer(0, environment.firebase.refreshInterval).pipe(
          map(() => this.device.getDeviceId()),
          filter(Boolean),
          switchMap((deviceId) => this.write(deviceId)),
          takeUntil(this.actions$.pipe(ofType(RealtimeApiActions.firebaseSignOut))),
        ),
      ),
    ),
  );

  /** A token that is no longer good is not tried again: the login's next one signs in by itself. */
  private signIn() {
    const signedIn$ = this.authentication.getUserAuthInfo().pipe(
      take(1),
      filterNotNull(),
      switchMap(({ auth }) => this.firebase.signInWithToken(auth.firebase_token)),
      map(() => RealtimeApiActions.initialiseFirebaseSuccess()),
    );
    return this.failedReads.untilAnswered(
      signedIn$,
      (error) => RealtimeApiActions.initialiseFirebaseFailure({ error }),
      (error, failures) => (isTokenRefused(error) ? NEVER : this.failedReads.nextTry(error, failures)),
    );
  }

  private write(deviceId: string) {
    return from(this.firebase.updatePresence(deviceId)).pipe(
      map(() => RealtimeApiActions.presenceUpdate()),
      catchError((error: unknown) => {
        console.warn('A presence write failed.', error);
        return EMPTY;
      }),
    );
  }
}

function isTokenRefused(error: unknown): boolean {
  return error instanceof Error && 'code' in error && error.code === 'auth/invalid-custom-token';
}
