import { Location } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import type { AlertRecord } from '@core/api/models/alert.model';
import { AlertTypeEnum, NotificationPreferenceEnum } from '@core/api/models/api-models';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { SoundName, SoundService } from '@core/device/sound/sound.service';
import { MODAL_IDS } from '@core/overlays/dialogs/modal-ids';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { topOverlay } from '@core/overlays/dialogs/top-overlay';
import { AlertsActions, AlertsApiActions } from '@core/overlays/notifications/alerts.actions';
import { AnsweredPromptsService } from '@core/overlays/notifications/answered-prompts.service';
import { NotificationsService } from '@core/overlays/notifications/notifications.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  concatMap,
  distinct,
  exhaustMap,
  filter,
  map,
  repeat,
  scan,
  startWith,
  switchMap,
  take,
  takeUntil,
  tap,
  withLatestFrom,
  zip,
} from 'rxjs';
import { AlertsFacadeService } from './alerts-facade.service';
import { alertsFeature } from './alerts.reducer';
import { AppBadgeService } from './app-badge.service';

const SUCCESS_MESSAGES = new Map<string, string>([
  [AlertsApiActions.archiveSuccess.type, 'ALERTS_TOAST_ARCHIVED'],
  [AlertsApiActions.archiveAllSuccess.type, 'ALERTS_TOAST_ALL_ARCHIVED'],
  [AlertsApiActions.unarchiveSuccess.type, 'ALERTS_TOAST_UNARCHIVED'],
  [AlertsApiActions.markAllAsReadSuccess.type, 'ALERTS_TOAST_ALL_READ'],
]);

/**
 * Announces alerts with popups, a digest and a sound. Also updates the app icon's badge, and confirms the user's
 * changes with toasts.
 */
@Injectable()
export class AlertAnnouncementsEffects {
  private readonly actions$ = inject<Actions>(Actions);
  private readonly answeredPrompts = inject(AnsweredPromptsService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly badge = inject(AppBadgeService);
  private readonly facade = inject(AlertsFacadeService);
  private readonly location = inject(Location);
  private readonly notifications = inject(NotificationsService);
  private readonly overlays = inject(OverlayService);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly sounds = inject(SoundService);
  private readonly toastService = inject(ToastService);
  private readonly unreadCount = inject(Store).selectSignal(alertsFeature.selectUnreadNotificationCount);

  /**
   * Shows one popup at a time, oldest first, and each only once per visit. A popup opens again on the next visit if the
   * server has not marked its alert as read.
   */
  readonly showModalAlert$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AlertsApiActions.fetchAlertsSuccess),
      exhaustMap(() => {
        const shownIds = new Set<number>();
        const startedAt = Date.now();
        return this.facade.getUnreadPopupAlerts().pipe(
          map((alerts) => alerts.findLast(({ id }) => !shownIds.has(id))),
          filter(Boolean),
          take(1),
          tap(({ id }) => shownIds.add(id)),
          concatMap((alert) => this.showPopup(alert, startedAt)),
          // Waits until the popup has closed and has returned the focus to the page. The next popup then returns the
          // focus to the same element.
          repeat({ delay: async () => topOverlay(`#${MODAL_IDS.PopupAlertModal}`)?.onDidDismiss() }),
          takeUntil(this.authentication.loginEnded$),
        );
      }),
    ),
  );

  readonly playSoundOnNewRealtimeAlert$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AlertsActions.realtimeNewAlert),
        filter(({ alert }) => alert.alert_type === AlertTypeEnum.Popup),
        filter(() => this.person()?.in_app_notification_preference === NotificationPreferenceEnum.soundNotifications),
        tap(() => this.sounds.play(SoundName.incomingAlert, 0.2)),
      ),
    { dispatch: false },
  );

  /** Shows the number of unread alerts once per visit, when both the alerts and the count have loaded. */
  readonly showDigest$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AuthenticationActions.tosCompleted),
        // Uses only the first responses, because later responses include alerts that arrived while the app was open.
        switchMap(() =>
          zip(
            this.actions$.pipe(ofType(AlertsActions.updateStoredNotificationCount)),
            this.actions$.pipe(ofType(AlertsApiActions.fetchAlertsSuccess)),
          ).pipe(take(1), withLatestFrom(this.countAnnouncedAlerts())),
        ),
        filter(() => !this.location.path().includes('/alerts')),
        take(1),
        map(([, announcedCount]) => this.unreadCount() - announcedCount),
        filter((count) => count > 0),
        tap((count) => this.notifications.createAlertsDigestNotification(count)),
      ),
    { dispatch: false },
  );

  readonly updateBadgeNumber$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AppCoreActions.initialiseAppSuccess),
        switchMap(() => this.authentication.hasAppAccessAndAuthenticated().pipe(filter(Boolean), take(1))),
        switchMap(() => this.facade.getBadgeNumber()),
        concatMap((count) =>
          Promise.all([this.badge.setNativeBadge(count), this.badge.setPwaBadge(count)]).catch(console.debug),
        ),
      ),
    { dispatch: false },
  );

  readonly successToast$ = createEffect(
    () =>
      this.actions$.pipe(
        map(({ type }) => SUCCESS_MESSAGES.get(type)),
        filter(Boolean),
        tap((message) => this.toastService.success(message)),
      ),
    { dispatch: false },
  );

  /**
   * Counts the alerts that arrive before the digest. The unread count includes them, but the digest must not, because a
   * card has announced each of them already. Counts each alert only once, even though most alerts cause two messages:
   * one for the alert, and one for its row in the inbox.
   */
  private countAnnouncedAlerts() {
    return this.actions$.pipe(
      ofType(AlertsActions.incrementNotificationsBadge),
      distinct(({ alertId }) => alertId ?? Symbol('not an alert')),
      scan((count) => count + 1, 0),
      startWith(0),
    );
  }

  private showPopup(alert: AlertRecord, startedAt: number) {
    const promptId = `alert ${alert.id} for ${this.person()?.id}`;
    return this.overlays
      .openModal({
        component: () => import('../ui/alert-popup-modal.component').then((file) => file.AlertPopupModalComponent),
        inputs: { alert },
        label: alert.title,
        id: MODAL_IDS.PopupAlertModal,
        cssClass: ['pv-modal-fit', 'alert-popup-modal'],
        backdropDismiss: false,
      })
      .pipe(
        filter(Boolean),
        tap(() => this.answeredPrompts.markAnswered(promptId)),
        map(() => AlertsActions.markAsRead({ alert })),
        takeUntil(this.answeredPrompts.whenAnswered(promptId, startedAt)),
      );
  }
}
