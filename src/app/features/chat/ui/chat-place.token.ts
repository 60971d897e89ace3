import { InjectionToken } from '@angular/core';
import type { ChatPlace } from '../data/chat.model';

/** Tells a chat component whether it is on a page or in the popup. `ChatPopupComponent` provides the value 'popup'. */
export const CHAT_PLACE = new InjectionToken<ChatPlace>('chat place', { factory: () => 'page' });
