import { InjectionToken, signal, type Signal } from '@angular/core';

/** The event's own image, for cards with the background "app". Null until the event's card settings are loaded. */
export const EVENT_CARD_BACKGROUND = new InjectionToken<Signal<string | null>>('event card background', {
  factory: () => signal(null),
});
