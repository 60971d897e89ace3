import { effect, inject, Injector, Service, untracked, type EffectRef } from '@angular/core';
import { injectText } from '@core/app/i18n/text';
import { fullName } from '@core/people/full-name';
import type { PersonIdentity } from '@core/people/person-inline.model';
import type { Action } from '@ngrx/store';
import { NOTIFICATION_DURATION, NotificationTheme } from './notification.model';
import { NotificationsService } from './notifications.service';

/** Enough to know a text by. The card stays over the page, and the whole is in its field. */
const EXCERPT = /^.{0,120}/su;

interface UnsentText {
  /** For whom they were written. */
  to: PersonIdentity | null | undefined;
  /** Those that are in their field again. */
  texts: () => readonly string[];
  /** Leads to the field that has them again. */
  action: Action;
}

/**
 * Shows a card if a text could not be sent after its user has left the chat or post. The card stays until that chat or
 * thread is opened, the text is no longer in its field, or the login ends.
 */
@Service()
export class UnsentTextService {
  private readonly injector = inject(Injector);
  private readonly notifications = inject(NotificationsService);
  private readonly text = injectText();
  private readonly cardEffects = new Map<string, EffectRef>();

  /** One card for each place, with all that has come back there. */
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
    // They may be sent again or deleted there, or turn out to have arrived.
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
