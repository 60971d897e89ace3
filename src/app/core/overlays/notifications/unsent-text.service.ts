import { effect, inject, Injector, Service, untracked, type EffectRef } from '@angular/core';
import { injectText } from '@core/app/i18n/text';
import { fullName } from '@core/people/full-name';
import type { PersonIdentity } from '@core/people/person-inline.model';
import type { Action } from '@ngrx/store';
import { NOTIFICATION_DURATION, NotificationTheme } from './notification.model';
import { NotificationsService } from './notifications.service';

/** Matches the part of the text that the notification card shows. The field still contains the whole text. */
const EXCERPT = /^.{0,120}/su;

interface UnsentText {
  /** The person to whom the messages were addressed. */
  to: PersonIdentity | null | undefined;
  /** The text of each unsent message that is back in the field. */
  texts: () => readonly string[];
  /** Opens the page with the field. */
  action: Action;
}

/**
 * Shows a notification card if a message or comment could not be sent, and the user has left its chat or post. The card
 * stays until that chat or post opens, the text is no longer in its field, or the login ends.
 */
@Service()
export class UnsentTextService {
  private readonly injector = inject(Injector);
  private readonly notifications = inject(NotificationsService);
  private readonly text = injectText();
  private readonly cardEffects = new Map<string, EffectRef>();

  /** Shows one card for each `place`, such as a chat, with all messages that could not be sent there. */
  show(place: string, { to, texts, action }: UnsentText): void {
    const text = untracked(texts).join('\n');
    const excerpt = EXCERPT.exec(text)?.[0] ?? '';
    this.dismiss(place);
    this.notifications.createNotification({
      id: `unsent ${place}`,
      title: this.text('TOAST_WARN_MESSAGE_DEFAULT'),
      message: [fullName(to), this.text('CHAT_OWN_LAST_MESSAGE', { text: excerpt === text ? text : `${excerpt}…` })],
      hasLiteralText: true,
      icon: 'warning',
      theme: NotificationTheme.Warning,
      duration: NOTIFICATION_DURATION.persist,
      action,
    });
    // Closes the notification card when the field no longer contains the unsent messages: the user has resent or
    // deleted them, or the server has stored them after all.
    const dismissOnceEmpty = () => {
      if (texts().length === 0) untracked(() => this.dismiss(place));
    };
    this.cardEffects.set(place, effect(dismissOnceEmpty, { injector: this.injector }));
  }

  dismiss(place: string): void {
    this.cardEffects.get(place)?.destroy();
    this.cardEffects.delete(place);
    this.notifications.dismiss({ id: `unsent ${place}` });
  }
}
