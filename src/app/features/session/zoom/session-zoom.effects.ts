import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { readLatest } from '@core/data/loading/read-latest';
import { filterNotNull } from '@core/util/streams/filter-not-null';
import { environment } from '@environments/environment';
import { createEffect } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { combineLatest, EMPTY, map, switchMap, take } from 'rxjs';
import { AgendaApiActions, AgendaSessionActions } from '../data/agenda-session.actions';
import { SessionCallsApiService } from '../data/session-calls-api.service';
import { AgendaSessionZoomActions } from './session-zoom.actions';
import { sessionZoomFeature } from './session-zoom.reducer';

@Injectable()
export class AgendaSessionZoomEffects {
  private readonly api = inject(SessionCallsApiService);
  private readonly person$ = inject(AuthenticationFacadeService).getAuthenticatedPerson().pipe(filterNotNull());
  private readonly store = inject(Store);
  private readonly zoomEntity = this.store.selectSignal(sessionZoomFeature.selectZoomEntity);
  private readonly zoomEntity$ = this.store.select(sessionZoomFeature.selectZoomEntity).pipe(filterNotNull());

  readonly getZoomEntity$ = createEffect(() =>
    readLatest({
      on: [AgendaApiActions.fetchSessionPageSuccess, AgendaSessionActions.sessionChanged],
      until: [AgendaSessionActions.leavePage],
      read: ({ session: { zoom_webinar, zoom_meeting } }, appName) =>
        this.person$.pipe(
          take(1),
          switchMap(() => {
            // Keeps the current call. The reducer removes `zoomEntity` if the session gets another call.
            if (!environment.ZOOM_EMBED_URL || this.zoomEntity()) return EMPTY;
            if (zoom_webinar) return this.api.getZoomWebinar(appName, zoom_webinar);
            return zoom_meeting ? this.api.getZoomMeeting(appName, zoom_meeting) : EMPTY;
          }),
          map((zoomEntity) => AgendaSessionZoomActions.getZoomEntitySuccess({ zoomEntity })),
        ),
      failure: AgendaSessionZoomActions.getZoomEntityFailure,
      suppressErrorToast: true,
    }),
  );

  readonly getZoomConfig$ = createEffect(() =>
    readLatest({
      on: [AgendaSessionZoomActions.getZoomEntitySuccess, AgendaSessionZoomActions.getSignature],
      until: [AgendaSessionActions.leavePage],
      read: (_, appName) =>
        combineLatest([this.person$, this.zoomEntity$]).pipe(
          take(1),
          switchMap(([{ first_name, last_name, email }, { id, passcode, apikey }]) =>
            this.api.getZoomSignature(appName, id).pipe(
              map(({ signature, pv_jwt_token }) => ({
                userName: first_name && last_name ? `${first_name} ${last_name}` : undefined,
                userEmail: email,
                meetingNumber: id,
                passWord: passcode,
                signature,
                apiKey: apikey,
                pv_token: pv_jwt_token,
                appName,
              })),
            ),
          ),
          map((config) => AgendaSessionZoomActions.getZoomConfigSuccess({ config })),
        ),
      failure: AgendaSessionZoomActions.getZoomConfigFailure,
      suppressErrorToast: true,
    }),
  );
}
