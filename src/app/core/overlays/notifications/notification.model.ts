import type { Action } from '@ngrx/store';

export const NOTIFICATION_DURATION = { default: 6000, persist: 0 } as const;

export const NotificationTheme = { Success: 'success', Info: 'info', Warning: 'warn' } as const;

export const DIGEST_NOTIFICATION_ID = 'digest-notification';

/** What a card shows of a button. `text` is not translated. */
export interface NotificationButtonContent {
  text: string;
  icon: string;
}

export interface NotificationButton extends NotificationButtonContent {
  handler: () => void;
}

/** A card over the page. Its texts are translation keys, or plain texts of the app's or the server's own. */
export interface InAppNotification {
  id: string;
  title?: string;
  message?: string | string[];
  /** Set if title and message are not translation keys. */
  hasLiteralText?: boolean;
  /** Read after the message, and not shown. */
  actionAriaLabel?: string;
  /** Dispatched when the card is tapped. */
  action?: Action;
  theme?: (typeof NotificationTheme)[keyof typeof NotificationTheme];
  buttons?: NotificationButtonContent[];
  icon: string;
  translateParams: Record<string, unknown>;
  /** Milliseconds until the card leaves; 0 keeps it. */
  duration: number;
  silent?: boolean;
}

export interface NotificationOptions extends Partial<InAppNotification> {
  buttons?: NotificationButton[];
  /** Called when the card is tapped, within the tap. */
  onTap?: () => void;
}
