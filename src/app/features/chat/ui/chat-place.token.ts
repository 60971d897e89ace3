import { InjectionToken } from '@angular/core';
import type { ChatPlace } from '../data/chat.model';

/** Whether a list or an open chat is on a page or in the popup. The popup provides 'popup' for its contents. */
export const CHAT_PLACE = new InjectionToken<ChatPlace>('chat place', { factory: () => 'page' });
