import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { LivePollData } from './live-poll';
import type { LivePollingModuleSettings, PollSubmission, ProxyVotes, StoredAnswer } from './poll.model';

export const LivePollPageActions = createActionGroup({
  source: 'Livepoll Page',
  events: {
    'Enter Page': props<{ livePollGroupId: number }>(),
    'Leave Page': emptyProps(),
    'Submit Poll': props<{ submission: PollSubmission }>(),
    'Submit Proxy Votes': props<ProxyVotes>(),
    'Back To Home': emptyProps(),
  },
});

export const LivePollingLandingPageActions = createActionGroup({
  source: 'Livepolling Landing Page',
  events: {
    'Enter Page': props<{ livePollingModuleId: number }>(),
    'Leave Page': emptyProps(),
  },
});

export const LivepollingApiActions = createActionGroup({
  source: 'Livepolling Api',
  events: {
    'Get Livepoll Page Data Success': props<LivePollData>(),
    'Get Livepoll Page Data Failure': props<{ error: unknown }>(),
    'Get Livepolling Landing Page Data Success': props<{
      livePollingModuleId: number;
      livePollingModule: LivePollingModuleSettings;
    }>(),
    'Get Livepolling Landing Page Data Failure': props<{ error: unknown }>(),
    'Submit Poll Success': props<StoredAnswer>(),
    'Submit Proxy Votes Success': props<{ pollId: number }>(),
  },
});
