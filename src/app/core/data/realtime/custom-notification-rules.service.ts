import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import { convertHtmlNotificationToObject } from '@core/overlays/notifications/notification-text';

@Service()
export class CustomNotificationRulesService {
  private readonly location = inject(Location);

  /** Whether this title names the person whose chat is on show over the page. Supplied by the chat feature. */
  isFromChatPartner: (title: string) => boolean = () => false;

  /** Someone who is on a chat page sees the message itself. Over another page, they see those of one person. */
  shouldDisplayNotification(eventType: string, message = ''): boolean {
    if (eventType !== 'chatmessage_sent') return true;
    const { title = '' } = convertHtmlNotificationToObject(message);
    return !this.location.path().includes('/chat/') && !this.isFromChatPartner(title);
  }
}
