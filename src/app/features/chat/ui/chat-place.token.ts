import { InjectionToken } from '@angular/core';
import type { ChatPlace } from '../data/chat.model';

/** Where a list or a detail stands. The popup provides it for what it holds. */
export const CHAT_PLACE = new InjectionToken<ChatPlace>('chat place', { factory: () => 'page' });
