import type { AgendaModuleSettings } from '@features/agenda/data/agenda.model';
import type { SessionRecord } from '@features/agenda/data/session.model';
import type { PlaybackTokens } from '@features/media/video/data/video.model';
import { enabledTabs } from '@features/session-layout/ui/enabled-tabs';
import { SessionTabEnum, type SessionTab } from '@features/session-layout/ui/session-tab.model';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { AgendaSessionChatTabActions } from '../chat-tab/data/session-chat.actions';
import { AgendaSessionPollTabActions } from '../poll-tab/session-poll-tab.actions';
import { AgendaApiActions, AgendaSessionActions, type ConfirmNavigationConfig } from './agenda-session.actions';
import { playedStream } from './session-rules';

interface SessionPageState {
  /** `session` and `module` are `undefined` until the page's data is loaded. */
  session: SessionRecord | undefined;
  module: AgendaModuleSettings | undefined;
  currentTab: SessionTab | null;
  /** The tabs with a dot, which marks new content. */
  tabNotifications: SessionTab[];
  playbackTokens: PlaybackTokens | undefined;
  playbackError: string | undefined;
  confirmNavigation: ConfirmNavigationConfig | undefined;
  /** `null` if the call could not be joined. */
  embeddedVideoCallUrl: string | null | undefined;
}

const initialState: SessionPageState = {
  session: undefined,
  module: undefined,
  currentTab: null,
  tabNotifications: [],
  playbackTokens: undefined,
  playbackError: undefined,
  confirmNavigation: undefined,
  embeddedVideoCallUrl: undefined,
};

function withTabNotification(state: SessionPageState, tab: SessionTab): SessionPageState {
  const { currentTab, tabNotifications } = state;
  return tab === currentTab || tabNotifications.includes(tab)
    ? state
    : { ...state, tabNotifications: [...tabNotifications, tab] };
}

/** Whether the playback tokens stay valid. A broadcast, its replay and its recording have different tokens. */
function playsSameMedia(before: SessionRecord, now: SessionRecord): boolean {
  const earlier = playedStream(before);
  const stream = playedStream(now);
  return stream || earlier
    ? stream?.id === earlier?.id && stream?.complete === earlier?.complete
    : now.video?.id === before.video?.id;
}

function withSession(state: SessionPageState, session: SessionRecord): SessionPageState {
  if (!state.session) return state;
  return {
    ...state,
    session,
    // On a large screen, no tab is selected if the session has no tabs. When the session gets tabs, selects the first.
    currentTab: state.currentTab ?? enabledTabs(session)[0] ?? null,
    playbackTokens: playsSameMedia(state.session, session) ? state.playbackTokens : undefined,
  };
}

export const sessionPageFeature = createFeature({
  name: 'sessionPage',
  reducer: createReducer(
    initialState,
    on(AgendaSessionActions.enterPage, AgendaSessionActions.leavePage, () => initialState),
    on(AgendaApiActions.fetchSessionPageSuccess, (state, { session, module }) => ({ ...state, session, module })),
    on(AgendaSessionActions.changeTab, (state, { newTab }) => ({
      ...state,
      currentTab: newTab,
      tabNotifications: state.tabNotifications.filter((tab) => tab !== newTab),
    })),
    on(AgendaSessionChatTabActions.newMessage, (state) => withTabNotification(state, SessionTabEnum.Chat)),
    on(AgendaSessionPollTabActions.realtimeUpdate, (state) => withTabNotification(state, SessionTabEnum.Polls)),
    on(AgendaSessionActions.addConfirmDialog, (state, { config }) => ({ ...state, confirmNavigation: config })),
    on(AgendaSessionActions.joinEmbeddedMeetingSuccess, (state, { url }) => ({ ...state, embeddedVideoCallUrl: url })),
    on(AgendaSessionActions.joinEmbeddedMeetingFailure, (state) => ({ ...state, embeddedVideoCallUrl: null })),
    on(AgendaSessionActions.sessionChanged, (state, { session }) => withSession(state, session)),
    on(AgendaSessionActions.realtimeLiveStreamUpdate, (state, { liveStream }) =>
      state.session ? withSession(state, { ...state.session, livestream: liveStream }) : state,
    ),
    on(AgendaApiActions.fetchPlaybackTokensSuccess, (state, { playbackTokens }) => ({
      ...state,
      playbackTokens,
      playbackError: undefined,
    })),
    on(AgendaApiActions.fetchPlaybackTokensFailure, (state, { error }) => ({ ...state, playbackError: error })),
  ),
  extraSelectors: ({ selectSession }) => ({ selectTitle: createSelector(selectSession, (session) => session?.title) }),
});
