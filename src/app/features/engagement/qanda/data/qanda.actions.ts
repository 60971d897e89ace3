import type { CursorPage } from '@core/api/http/api.model';
import type { OutgoingMessage } from '@core/data/drafts/outgoing-message';
import type { ScrollPosition } from '@core/data/paging/page-window';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { QandaModuleSettings, QandaQuestion, QandaQuestionPage, QandaSession, QandaVote } from './qanda.model';
import type { QuestionMessage } from './question-rules';

export const QandaListPageActions = createActionGroup({
  source: 'Qanda List Page',
  events: {
    'Enter Page': props<{ qandaModuleId: number }>(),
    'Leave Page': emptyProps(),
    'Select Qanda': props<{ qandaId: number }>(),
    'Submit Search': props<{ searchTerm: string }>(),
    'Refresh Page Data': props<{ qandaModuleId: number }>(),
  },
});

export const QandaPageActions = createActionGroup({
  source: 'Qanda Page',
  events: {
    'Enter Page': props<{ qandaId: number }>(),
    'Leave Page': emptyProps(),
    'Submit Question': props<{ qandaId: number; question: OutgoingMessage }>(),
    'Submit Vote': props<{ qandaId: number; questionId: number }>(),
    'Go To Login': emptyProps(),
    'Scroll To': props<{ position: ScrollPosition }>(),
  },
});

export const QandaApiActions = createActionGroup({
  source: 'Qanda Api',
  events: {
    'Get Qanda Page Data Success': props<{
      qandaSession: QandaSession;
      paginatedResponse: QandaQuestionPage;
      qandaVotes: QandaVote[];
    }>(),
    'Get Qanda Page Data Failure': props<{ error: unknown }>(),
    'Get Qanda List Page Data Success': props<{ qandaModule: QandaModuleSettings; qandas: QandaSession[] }>(),
    'Get Qanda List Page Data Failure': props<{ error: unknown }>(),
    /**
     * `votesBefore` is the question's number of votes before the tap. Absent if that number may already include the new
     * vote.
     */
    'Submit Vote Success': props<{ questionId: number; qandaVote: QandaVote; votesBefore?: number }>(),
    'Submit Vote Failure': props<{ error: unknown }>(),
    'Submit Question Success': props<{ qandaId: number; question?: QandaQuestion }>(),
    'Submit Question Failure': props<{ error: unknown }>(),
    'Fetch Cursor Page Success': props<{ paginatedResponse: QandaQuestionPage }>(),
    'Fetch Cursor Page Failure': props<{ error: unknown }>(),
    'Realtime Question Message': props<{ message: QuestionMessage }>(),
    'Refresh Pages Success': props<{ pages: CursorPage<QandaQuestion>[] }>(),
    'Fetch Session Success': props<{ qandaSession: QandaSession }>(),
  },
});
