import { inject, makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { provideBadgeCount } from '@core/badges/badge-counts.service';
import { CHAT_POPUP, type ChatPopupState } from '@core/chat-popup/chat-popup.token';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import { provideState } from '@ngrx/store';
import { ChatFacadeService } from './data/chat-facade.service';
import { ChatPopupService } from './data/chat-popup.service';
import { ChatApiActions } from './data/chat.actions';
import { chatFeature } from './data/chat.reducer';
import { ChatSelectors } from './data/chat.selectors';

/** Registered at start: the number of unread messages and the popup are on every page. */
export function provideChat(): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideState(chatFeature),
    provideBadgeCount('chat', ChatSelectors.selectBadgeNumber),
    provideNotFoundOn(ChatApiActions.getChatDetailFailure),
    {
      provide: CHAT_POPUP,
      useFactory: (): ChatPopupState => ({
        usePopup$: inject(ChatPopupService).usePopup(),
        popupOpen$: inject(ChatFacadeService).getPopupOpen(),
      }),
    },
  ]);
}
