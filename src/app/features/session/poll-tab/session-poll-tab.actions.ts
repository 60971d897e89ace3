import type { LivePollData } from '@features/engagement/polls/data/live-poll';
import type { PollSubmission, ProxyVotes } from '@features/engagement/polls/data/poll.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';

export const AgendaSessionPollTabActions = createActionGroup({
  source: 'Agenda Session Poll Tab',
  events: {
    'Initialise Component': props<{ livePollGroupId: number }>(),
    'Realtime Update': emptyProps(),
    'Submit Poll': props<{ submission: PollSubmission }>(),
    'Submit Proxy Votes': props<ProxyVotes>(),
  },
});

export const AgendaSessionPollTabApiActions = createActionGroup({
  source: 'Agenda Session Poll Tab Api',
  events: {
    'Get Poll Data Success': props<LivePollData>(),
    'Get Poll Data Failure': props<{ error: unknown }>(),
    'Submit Poll Success': props<{ submission: PollSubmission }>(),
    'Submit Proxy Votes Success': props<{ pollId: number }>(),
  },
});
