import { InjectionToken } from '@angular/core';
import { of, type Observable } from 'rxjs';

/** What the toolbar needs to know of the chat popup. */
export interface ChatPopupState {
  /** Chats open in the popup, not on a page of their own. */
  usePopup$: Observable<boolean>;
  popupOpen$: Observable<boolean>;
}

/** Supplied by the chat feature. */
export const CHAT_POPUP = new InjectionToken<ChatPopupState>('chat popup', {
  factory: () => ({ usePopup$: of(false), popupOpen$: of(false) }),
});
