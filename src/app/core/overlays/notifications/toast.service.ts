import { inject, Service, untracked } from '@angular/core';
import type { ApiErrorBody } from '@core/api/http/api.model';
import { wasErrorShown } from '@core/api/http/shown-errors';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { Store } from '@ngrx/store';
import { NotificationTheme, type NotificationOptions } from './notification.model';
import { notificationsFeature } from './notifications.reducer';
import { NotificationsService } from './notifications.service';

export type ToastOptions = Pick<
  NotificationOptions,
  'title' | 'icon' | 'duration' | 'buttons' | 'translateParams' | 'actionAriaLabel'
>;

const HTTP_RESPONSE_TITLES: Partial<Record<number, string>> = {
  200: 'HTTP_RESPONSE_MESSAGE_200',
  400: 'HTTP_RESPONSE_MESSAGE_400',
  401: 'HTTP_RESPONSE_MESSAGE_401',
  403: 'HTTP_RESPONSE_MESSAGE_403',
  500: 'HTTP_RESPONSE_MESSAGE_500',
};

/**
 * Within this time, a repeated error shows no second toast. Afterwards, it does, because the first toast will soon
 * close: toasts stay for twice this time.
 */
const REPEAT_WINDOW_MS = 3000;

/** Shows toasts, which are brief notification cards without a sound. A message is a translation key or plain text. */
@Service()
export class ToastService {
  private readonly notifications = inject(NotificationsService);
  private readonly notificationCards = inject(Store).selectSignal(notificationsFeature.selectEntities);
  private lastWarning?: { id: string; options: NotificationOptions; shownAt: number };

  success(message = 'TOAST_SUCCESS_MESSAGE_DEFAULT', options: Omit<ToastOptions, 'icon' | 'buttons'> = {}): void {
    const { title = 'TOAST_SUCCESS_TITLE' } = options;
    this.show({ ...options, title, message, icon: 'check', theme: NotificationTheme.Success });
  }

  notify(message?: string, options: ToastOptions = {}): void {
    const { title = 'TOAST_INFO_TITLE', icon = 'info' } = options;
    this.show({ ...options, title, message, icon, theme: NotificationTheme.Info });
  }

  error(message = 'TOAST_WARN_MESSAGE_DEFAULT', options: Omit<ToastOptions, 'buttons'> = {}): void {
    const { title = 'TOAST_WARN_TITLE', icon = 'warning' } = options;
    this.warn({ ...options, title, message, icon });
  }

  /** Shows the error toast, unless the HTTP layer has already reported this error. */
  errorUnlessShown(error: unknown, message?: string): void {
    if (!wasErrorShown(error)) this.error(message);
  }

  errorFromHttp(response: unknown, options: Omit<ToastOptions, 'title' | 'buttons'> = {}): void {
    const { status = 0, error } = (response ?? {}) as { status?: number; error?: ApiErrorBody | null };
    this.warn({
      ...options,
      title: HTTP_RESPONSE_TITLES[status],
      message: error?.non_field_errors?.toString() ?? 'ERROR_SOMETHING_WENT_WRONG',
      icon: options.icon ?? 'error',
    });
  }

  /** Skips a repeated toast, because all pending requests fail simultaneously when the network fails. */
  private warn(options: NotificationOptions): void {
    const lastWarning = this.lastWarning;
    // Untracked, because an effect that shows a toast would otherwise rerun whenever a card opens or closes.
    const isRecent =
      lastWarning &&
      lastWarning.id in untracked(this.notificationCards) &&
      Date.now() - lastWarning.shownAt < REPEAT_WINDOW_MS;
    if (isRecent && isDeepEqual(lastWarning.options, options)) return;

    const { id } = this.show({ ...options, theme: NotificationTheme.Warning });
    this.lastWarning = { id, options, shownAt: Date.now() };
  }

  private show(options: NotificationOptions) {
    return this.notifications.createNotification({ ...options, silent: true });
  }
}
