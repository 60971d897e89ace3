import { inject, Service } from '@angular/core';
import type { Action } from '@ngrx/store';
import { TranslateService } from '@ngx-translate/core';
import { fullName } from '../people/full-name';
import type { PersonIdentity } from '../people/person-inline.model';
import { NOTIFICATION_DURATION, NotificationTheme } from './notification.model';
import { NotificationsService } from './notifications.service';

/** Enough to know a text by. The card stays over the page, and the whole is in its field. */
const EXCERPT = /^.{0,120}/su;

interface UnsentWords {
  /** For whom they were written. */
  to: PersonIdentity | null | undefined;
  texts: readonly string[];
  /** Leads to the field that has them again. */
  action: Action;
}

/**
 * Whoever has left a chat or a post takes what they wrote there for sent. If it was not, a card says so. It stays until
 * its words are on show again, or the login ends.
 */
@Service()
export class UnsentWordsService {
  private readonly notifications = inject(NotificationsService);
  private readonly translate = inject(TranslateService);

  /** One card for each place, with all that has come back there. */
  tell(place: string, { to, texts, action }: UnsentWords): void {
    const text = texts.join('\n');
    const excerpt = EXCERPT.exec(text)?.[0] ?? '';
    this.forget(place);
    this.notifications.createNotification({
      id: `unsent ${place}`,
      title: fullName(to),
      message: [
        this.translate.instant('TOAST_WARN_MESSAGE_DEFAULT') as string,
        excerpt === text ? text : `${excerpt}…`,
      ],
      isWritten: true,
      icon: 'warning',
      theme: NotificationTheme.Warning,
      duration: NOTIFICATION_DURATION.persist,
      action,
    });
  }

  forget(place: string): void {
    this.notifications.dismiss({ id: `unsent ${place}` });
  }
}
