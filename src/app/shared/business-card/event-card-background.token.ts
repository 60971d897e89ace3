import { InjectionToken, signal, type Signal } from '@angular/core';

/** The image that a design with the background "app" stands for, once the event's card settings are known. */
export const EVENT_CARD_BACKGROUND = new InjectionToken<Signal<string | null>>('event card background', {
  factory: () => signal(null),
});
