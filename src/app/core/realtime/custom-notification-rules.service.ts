import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import { convertHtmlNotificationToObject } from '../notifications/notification-text';
import { fullName } from '../people/full-name';
import type { PersonIdentity } from '../people/person-inline.model';

@Service()
export class CustomNotificationRulesService {
  private readonly location = inject(Location);

  /** The person whose chat is on show over the page. Supplied by the chat feature. */
  chatPartner: () => PersonIdentity | undefined = () => undefined;

  /** Someone who is on a chat page sees the message itself. Over another page, they see those of one person. */
  shouldDisplayNotification(eventType: string, message = ''): boolean {
    if (eventType !== 'chatmessage_sent') return true;
    const partner = fullName(this.chatPartner());
    // The title alone names the sender.
    const isOnShow = !!partner && !!convertHtmlNotificationToObject(message).title?.includes(partner);
    return !isOnShow && !this.location.path().includes('/chat/');
  }
}
