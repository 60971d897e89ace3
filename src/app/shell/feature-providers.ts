import type { EnvironmentProviders, Provider } from '@angular/core';
import { provideAgenda } from '@features/agenda/agenda.providers';
import { provideAlerts } from '@features/alerts/alerts.providers';
import { provideBusinessCards } from '@features/business-cards/business-cards.providers';
import { provideChat } from '@features/chat/chat.providers';
import { provideMedia } from '@features/media/media.providers';
import { providePeople } from '@features/people/people.providers';
import { provideVideoCalls } from '@features/video-calls/video-calls.providers';

/**
 * Providers of features that must run as soon as the app starts, not only on their own pages. In alphabetical order,
 * one per line.
 */
// prettier-ignore
export const FEATURE_PROVIDERS: (Provider | EnvironmentProviders)[] = [
  provideAgenda(),
  provideAlerts(),
  provideBusinessCards(),
  provideChat(),
  provideMedia(),
  providePeople(),
  provideVideoCalls(),
];
