import type { Routes } from '@angular/router';
import { provideTitleSelector } from '@core/app/title/title-selectors';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import type { RouteData } from '@core/routing/route-data';
import { AgendaSharedEffects } from '@features/agenda/data/agenda-shared.effects';
import { agendaFeature } from '@features/agenda/data/agenda.reducer';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { canDeactivateGuard } from '@shared/page-hooks/can-deactivate.guard';
import { AgendaSessionChatTabEffects } from './chat-tab/data/session-chat.effects';
import { sessionChatTabFeature } from './chat-tab/data/session-chat.reducer';
import { AgendaApiActions } from './data/agenda-session.actions';
import { AgendaSessionEffects } from './data/agenda-session.effects';
import { SessionMediaEffects } from './data/session-media.effects';
import { sessionPageFeature } from './data/session-page.reducer';
import { AgendaSessionFeedbackTabEffects } from './feedback-tab/session-feedback-tab.effects';
import { sessionFeedbackTabFeature } from './feedback-tab/session-feedback-tab.reducer';
import { provideSessionNotesTab } from './notes-tab/notes-tab.providers';
import { NowNextEffects } from './now-next/data/now-next.effects';
import { SessionDetailsPageComponent } from './pages/session-details-page/session-details-page.component';
import { AgendaSessionPollTabEffects } from './poll-tab/session-poll-tab.effects';
import { sessionPollTabFeature } from './poll-tab/session-poll-tab.reducer';
import { AgendaSessionZoomEffects } from './zoom/session-zoom.effects';
import { sessionZoomFeature } from './zoom/session-zoom.reducer';

export const SESSION_ROUTES: Routes = [
  {
    path: ':sessionId',
    component: SessionDetailsPageComponent,
    canDeactivate: [canDeactivateGuard],
    data: { title: { fromSelector: 'sessionDetail' } } satisfies RouteData,
    providers: [
      // Registers the agenda's slice, as the agenda's own pages do, because it contains the user's schedule.
      provideState(agendaFeature),
      provideEffects(AgendaSharedEffects),
      provideState(sessionPageFeature),
      provideEffects(AgendaSessionEffects, SessionMediaEffects, NowNextEffects),
      provideState(sessionChatTabFeature),
      provideEffects(AgendaSessionChatTabEffects),
      provideState(sessionPollTabFeature),
      provideEffects(AgendaSessionPollTabEffects),
      provideState(sessionFeedbackTabFeature),
      provideEffects(AgendaSessionFeedbackTabEffects),
      provideSessionNotesTab(),
      provideState(sessionZoomFeature),
      provideEffects(AgendaSessionZoomEffects),
      provideTitleSelector('sessionDetail', sessionPageFeature.selectTitle),
      provideNotFoundOn(AgendaApiActions.fetchSessionPageFailure),
    ],
  },
];
