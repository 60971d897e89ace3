import type { CursorPage } from '@core/api/http/api.model';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { SessionChatLogin, SessionChatMessage } from './session-chat.model';

export const AgendaSessionChatTabActions = createActionGroup({
  source: 'Agenda Session Chat Tab',
  events: {
    'Send Message': props<{ session: SessionRecord; message: SessionChatMessage }>(),
    'New Message': props<{ message: SessionChatMessage }>(),
    'Delete Message': props<{ messageUuid: string }>(),
    'New Message Delete': props<{ messageUuid: string }>(),
    'Connect To Channel Success': emptyProps(),
    'Connect To Channel Failure': props<{ error: unknown }>(),
    'Fetch Initial Messages': emptyProps(),
    /** Loads older messages: the history starts with the newest page, so the next page is older. */
    'Load Next': emptyProps(),
    /** Loads newer messages, which are on the history's previous page. */
    'Load Previous': emptyProps(),
    'Jump To Latest': emptyProps(),
    'Click Person': props<{ personId: number }>(),
  },
});

interface HistoryPage {
  paginatedResponse: CursorPage<SessionChatMessage>;
}

export const AgendaSessionChatTabApiActions = createActionGroup({
  source: 'Agenda Session Chat Tab Api',
  events: {
    'Fetch Chat Login Success': props<{ login: SessionChatLogin }>(),
    'Fetch Chat Login Failure': props<{ error: unknown }>(),
    'Archive Message Success': props<{ uuid: string }>(),
    'Archive Message Failure': props<{ error: unknown; uuid: string }>(),
    'Delete Message Success': props<{ messageUuid: string }>(),
    'Delete Message Failure': props<{ error: unknown }>(),
    'Fetch Initial Messages Success': props<HistoryPage>(),
    'Fetch Initial Messages Failure': props<{ error: unknown }>(),
    'Fetch Missed Messages Success': props<HistoryPage>(),
    'Fetch Next Messages Success': props<HistoryPage>(),
    'Fetch Next Messages Failure': props<{ error: unknown }>(),
    'Fetch Previous Messages Success': props<HistoryPage>(),
    'Fetch Previous Messages Failure': props<{ error: unknown }>(),
  },
});
