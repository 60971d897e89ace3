import { InjectionToken } from '@angular/core';
import type { ChatPlace } from '../data/chat.model';

/** Tells a component of the chat whether it is on a page or in the popup, which provides 'popup' for its contents. */
export const CHAT_PLACE = new InjectionToken<ChatPlace>('chat place', { factory: () => 'page' });
