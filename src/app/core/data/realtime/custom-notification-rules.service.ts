import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import { convertHtmlNotificationToObject } from '@core/overlays/notifications/notification-text';

@Service()
export class CustomNotificationRulesService {
  private readonly location = inject(Location);

  /** Whether a notification's title names the person in the open chat popup. Set by the chat feature. */
  isFromChatPartner: (title: string) => boolean = () => false;

  /** Returns `false` for a chat message if the chat page is open, or if the sender's chat is open over another page. */
  shouldDisplayNotification(eventType: string, message = ''): boolean {
    if (eventType !== 'chatmessage_sent') return true;
    const { title = '' } = convertHtmlNotificationToObject(message);
    return !this.location.path().includes('/chat/') && !this.isFromChatPartner(title);
  }
}
