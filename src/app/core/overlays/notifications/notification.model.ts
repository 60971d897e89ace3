import type { Action } from '@ngrx/store';

export const NOTIFICATION_DURATION = { default: 6000, persist: 0 } as const;

export const NotificationTheme = { Success: 'success', Info: 'info', Warning: 'warn' } as const;

export const DIGEST_NOTIFICATION_ID = 'digest-notification';

/** The visible part of a card's button. `text` is plain text, not a translation key. */
export interface NotificationButtonContent {
  text: string;
  icon: string;
}

export interface NotificationButton extends NotificationButtonContent {
  handler: () => void;
}

/** A card over the page. Its strings are translation keys, or plain text from the app or the server. */
export interface InAppNotification {
  id: string;
  title?: string;
  message?: string | string[];
  /** Set if title and message are not translation keys. */
  hasLiteralText?: boolean;
  /** Only for screen readers, which read it out after the message. */
  actionAriaLabel?: string;
  /** Dispatched when the card is tapped. */
  action?: Action;
  theme?: (typeof NotificationTheme)[keyof typeof NotificationTheme];
  buttons?: NotificationButtonContent[];
  icon: string;
  translateParams: Record<string, unknown>;
  /** Milliseconds until the card closes. 0: no limit. */
  duration: number;
  silent?: boolean;
}

export interface NotificationOptions extends Partial<InAppNotification> {
  buttons?: NotificationButton[];
  /** Called synchronously when the card is tapped. */
  onTap?: () => void;
}
