import { makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { provideBadgeCount } from '@core/app/title/badge-counts.service';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import { provideState } from '@ngrx/store';
import { ChatApiActions } from './data/chat.actions';
import { chatFeature } from './data/chat.reducer';
import { ChatSelectors } from './data/chat.selectors';

/** Registered at startup, because every page can show the chat popup and the number of unread chats. */
export function provideChat(): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideState(chatFeature),
    provideBadgeCount('chat', ChatSelectors.selectBadgeNumber),
    provideNotFoundOn(ChatApiActions.getChatDetailFailure),
  ]);
}
