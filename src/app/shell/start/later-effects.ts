import { createEnvironmentInjector, DOCUMENT, EnvironmentInjector, inject } from '@angular/core';
import { FirstPageService } from '@core/loading/first-page.service';
import { PresenceEffects } from '@core/presence/presence.effects';
import { RealtimeEffects } from '@core/realtime/realtime.effects';
import { AlertAnnouncementsEffects } from '@features/alerts/data/alert-announcements.effects';
import { AlertsEffects } from '@features/alerts/data/alerts.effects';
import { BusinessCardsEffects } from '@features/business-cards/data/business-cards.effects';
import { ChatDetailEffects } from '@features/chat/data/chat-detail.effects';
import { ChatPopupEffects } from '@features/chat/data/chat-popup.effects';
import { ChatEffects } from '@features/chat/data/chat.effects';
import { PeopleCallEffects } from '@features/people/data/people-call.effects';
import { VideoCallEffects } from '@features/video-calls/data/video-call.effects';
import { Actions, provideEffects } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { concatMap, fromEvent, map, merge, ReplaySubject, Subject, take } from 'rxjs';

/** What goes on behind every page, but is not needed to draw one. They see each action in this order. */
const LATER_EFFECTS = [
  RealtimeEffects,
  PresenceEffects,
  AlertsEffects,
  AlertAnnouncementsEffects,
  BusinessCardsEffects,
  ChatEffects,
  ChatDetailEffects,
  ChatPopupEffects,
  PeopleCallEffects,
  VideoCallEffects,
];

/**
 * Starts them once the first page is drawn, or with a tap before. They then hear all that has happened since the start, in
 * order, as if they had been there.
 */
export function startLaterEffects(): void {
  const document = inject(DOCUMENT);
  const parent = inject(EnvironmentInjector);
  const started = new ReplaySubject<void>(1);
  const heard = new Subject<Action>();
  inject<Actions>(Actions)
    .pipe(
      concatMap((action) =>
        started.pipe(
          take(1),
          map(() => action),
        ),
      ),
    )
    .subscribe(heard);

  merge(inject(FirstPageService).settled$, fromEvent(document, 'click', { capture: true }))
    .pipe(take(1))
    .subscribe(() => {
      const actions = { provide: Actions, useValue: new Actions(heard) };
      createEnvironmentInjector([actions, provideEffects(...LATER_EFFECTS)], parent);
      started.next();
    });
}
