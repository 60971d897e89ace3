import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';

@Service()
export class CustomNotificationRulesService {
  private readonly location = inject(Location);

  /** Someone who is on a chat page sees the message itself. */
  shouldDisplayNotification(eventType: string): boolean {
    return !(eventType === 'chatmessage_sent' && this.location.path().includes('/chat/'));
  }
}
