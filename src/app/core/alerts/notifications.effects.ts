import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { NotificationPreferenceEnum } from '@core/api/models/api-models';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { write } from '@core/data/writing/write';
import { SoundName, SoundService } from '@core/device/sound/sound.service';
import { AlertsActions } from '@core/overlays/notifications/alerts.actions';
import { NotificationsActions } from '@core/overlays/notifications/notifications.actions';
import { notificationsFeature } from '@core/overlays/notifications/notifications.reducer';
import { FirstRenderService } from '@core/routing/first-render.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { userNavigations } from '@core/routing/user-navigations';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { EMPTY, filter, map, mergeMap, of, switchMap, takeUntil, tap, timer } from 'rxjs';
import { AlertsApiService } from './alerts-api.service';
import { DeeplinkService } from './deeplink.service';
import { NotificationsApiService } from './notifications-api.service';
import { splitDeeplink } from './parse-deeplink';

@Injectable()
export class NotificationsEffects {
  private readonly actions$ = inject(Actions);
  private readonly alertsApi = inject(AlertsApiService);
  private readonly api = inject(NotificationsApiService);
  private readonly notificationCards = inject(Store).selectSignal(notificationsFeature.selectEntities);
  private readonly deeplinks = inject(DeeplinkService);
  private readonly firstRender = inject(FirstRenderService);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly router = inject(Router);
  private readonly sounds = inject(SoundService);

  readonly autoDismiss$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotificationsActions.showNotification),
      mergeMap(({ notification: { id, duration } }) =>
        duration > 0
          ? // Starts the timer once the first page is rendered, because cards are invisible until then.
            this.firstRender.settled$.pipe(
              switchMap(() => timer(duration)),
              map(() => NotificationsActions.dismissNotification({ id })),
            )
          : EMPTY,
      ),
    ),
  );

  readonly playSound$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(NotificationsActions.showNotification),
        filter(({ notification }) => !notification.silent),
        filter(() => {
          const person = this.person();
          return !person || person.in_app_notification_preference === NotificationPreferenceEnum.soundNotifications;
        }),
        tap(() => this.sounds.play(SoundName.incomingAlert, 0.2)),
      ),
    { dispatch: false },
  );

  readonly openTappedCard$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotificationsActions.notificationClicked),
      mergeMap(({ id }) => {
        const card = this.notificationCards()[id];
        return card ? [NotificationsActions.notificationActioned({ id }), ...(card.action ? [card.action] : [])] : [];
      }),
    ),
  );

  readonly dismissOnTap$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotificationsActions.notificationActioned),
      map(({ id }) => NotificationsActions.dismissNotification({ id })),
    ),
  );

  readonly openAlertLink$ = createSideEffect([NotificationsActions.alertLinkPressed], ({ url }) =>
    this.deeplinks.handle(url),
  );

  readonly countAsRead$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotificationsActions.apiDrivenNotificationActioned),
      filter(({ canMarkAsRead }) => canMarkAsRead),
      map(() => AlertsActions.decrementNotificationsBadge()),
    ),
  );

  readonly markAsRead$ = createEffect(() =>
    write({
      on: [NotificationsActions.apiDrivenNotificationActioned],
      queue: this.alertsApi.writes,
      key: ({ id }) => id,
      send: ({ id, canMarkAsRead }, appName) =>
        canMarkAsRead
          ? this.alertsApi
              .markNotificationAsRead(appName, id)
              // Reloads the unread count, because a count that loaded before this response may still include the
              // notification.
              .pipe(map(() => AlertsActions.fetchUnreadNotificationCount()))
          : EMPTY,
      reportFailure: (error) => console.warn('A notification could not be marked as read.', error),
    }),
  );

  /**
   * Opens the page that a tapped notification links to, even if `markAsRead$` fails. If the user taps several
   * notifications quickly, only the last one's page opens.
   */
  readonly openServerNotification$ = createEffect(() => {
    let latest: string | undefined;
    return write({
      on: [NotificationsActions.apiDrivenNotificationActioned],
      key: ({ id }) => id,
      send: ({ id, customDeeplink }, appName) => {
        latest = id;
        const link$ = customDeeplink ? of({ deeplink: customDeeplink }) : this.api.getNotificationDeeplink(appName, id);
        return link$.pipe(
          mergeMap(({ deeplink }) => (deeplink && id === latest ? [openDeeplink(deeplink)] : [])),
          takeUntil(userNavigations(this.router)),
        );
      },
      reportFailure: (error) => console.warn('A notification could not be opened.', error),
    });
  });
}

function openDeeplink(deeplink: string): Action {
  const { path, queryParams } = splitDeeplink(deeplink);
  return NavigationActions.goToPage({ urlSegments: [path], extras: { info: 'by tap', queryParams } });
}
