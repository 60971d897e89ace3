import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { concatLatestFrom } from '@ngrx/operators';
import type { Action } from '@ngrx/store';
import { EMPTY, filter, map, mergeMap, of, switchMap, takeUntil, tap, timer } from 'rxjs';
import { AlertsApiService } from '../alerts/alerts-api.service';
import { AlertsActions } from '../alerts/alerts.actions';
import { AuthenticationFacadeService } from '../authentication/authentication-facade.service';
import { DeeplinkService } from '../deeplinks/deeplink.service';
import { NotificationsApiService } from '../deeplinks/notifications-api.service';
import { splitDeeplink } from '../deeplinks/parse-deeplink';
import { FirstPageService } from '../loading/first-page.service';
import { NotificationPreferenceEnum } from '../models/api-models';
import { movesOf } from '../routing/moves-of';
import { NavigationActions } from '../routing/navigation.actions';
import { SoundName, SoundService } from '../sound/sound.service';
import { doOn } from '../store/do-on';
import { write } from '../writing/write';
import { NotificationsFacadeService } from './notifications-facade.service';
import { NotificationsActions } from './notifications.actions';

@Injectable()
export class NotificationsEffects {
  private readonly actions$ = inject(Actions);
  private readonly alertsApi = inject(AlertsApiService);
  private readonly api = inject(NotificationsApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly deeplinks = inject(DeeplinkService);
  private readonly facade = inject(NotificationsFacadeService);
  private readonly firstPage = inject(FirstPageService);
  private readonly router = inject(Router);
  private readonly sounds = inject(SoundService);

  readonly autoDismiss$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotificationsActions.showNotification),
      mergeMap(({ notification: { id, duration } }) =>
        duration > 0
          ? // What is said during the start is on show only with the first page.
            this.firstPage.settled$.pipe(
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
        concatLatestFrom(() => this.authentication.getAuthenticatedPerson()),
        filter(
          ([, person]) =>
            !person || person.in_app_notification_preference === NotificationPreferenceEnum.soundNotifications,
        ),
        tap(() => this.sounds.play(SoundName.incomingAlert, 0.2)),
      ),
    { dispatch: false },
  );

  readonly tap$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotificationsActions.notificationClicked),
      concatLatestFrom(({ id }) => this.facade.getNotification(id)),
      mergeMap(([{ id }, card]) =>
        card ? [NotificationsActions.notificationActioned({ id }), ...(card.action ? [card.action] : [])] : [],
      ),
    ),
  );

  readonly dismissOnTap$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotificationsActions.notificationActioned),
      map(({ id }) => NotificationsActions.dismissNotification({ id })),
    ),
  );

  readonly openAlertLink$ = doOn([NotificationsActions.alertLinkPressed], ({ url }) => this.deeplinks.handle(url));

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
              // If the count was read since the tap, it still held this notification.
              .pipe(map(() => AlertsActions.fetchUnreadNotificationCount()))
          : EMPTY,
      tell: (error) => console.warn('A notification could not be marked as read.', error),
    }),
  );

  /** If several cards are tapped, only the last one opens its page. That works even if it cannot be marked as read. */
  readonly openServerNotification$ = createEffect(() => {
    let latest: string | undefined;
    return write({
      on: [NotificationsActions.apiDrivenNotificationActioned],
      key: ({ id }) => id,
      send: ({ id, customDeeplink }, appName) => {
        latest = id;
        const link$ = customDeeplink ? of({ deeplink: customDeeplink }) : this.api.getNotificationDeeplink(appName, id);
        return link$.pipe(
          mergeMap(({ deeplink }) => (deeplink && id === latest ? [goTo(deeplink)] : [])),
          takeUntil(movesOf(this.router)),
        );
      },
      tell: (error) => console.warn('A notification could not be opened.', error),
    });
  });
}

function goTo(deeplink: string): Action {
  const { path, queryParams } = splitDeeplink(deeplink);
  return NavigationActions.goToPage({ urlSegments: [path], extras: { info: 'by tap', queryParams } });
}
