import type {
  LivePollGroup,
  LivePollingModuleSettings,
  Poll,
  PollAnswer,
  PollResponse,
} from '@features/engagement/polls/data/poll.model';
import { findByIdOr404 } from '../../http/requests';
import { CAST } from '../../platform/cast';
import { eventState, type SandboxEvent } from '../../platform/event';
import { POLL_GROUP_IDS, seedPollGroups } from './questions';

export interface StoredResponse extends Required<PollResponse> {
  object_id: number | null;
}

export const pollGroupsOf = eventState(seedPollGroups);

export function pollById(event: SandboxEvent, id: number | string): Poll {
  return findByIdOr404(
    pollGroupsOf(event).flatMap(({ polls }) => polls),
    id,
  );
}

export const livePollGroupsOf = eventState((): LivePollGroup[] => [
  { id: 1, pollgroups: [POLL_GROUP_IDS.keynote], content_type: 'poll', object_id: 51, can_answer: true },
  { id: 2, pollgroups: [POLL_GROUP_IDS.assembly], content_type: 'poll', object_id: 71, can_answer: true },
]);

export const livePollingModuleOf = eventState((): LivePollingModuleSettings => ({ livepollgroup: 1 }));

/** The ids of the poll groups that the survey module lists. */
export const moduleSurveysOf = eventState((): number[] => [
  POLL_GROUP_IDS.summit,
  POLL_GROUP_IDS.travel,
  POLL_GROUP_IDS.dinner,
]);

export const pollResponsesOf = eventState((): StoredResponse[] => {
  const answers: [number, PollAnswer][] = [
    [31, [310]],
    [32, 'A direct night train from the north.'],
  ];
  return answers.map(([poll, response]) => ({
    poll,
    person: CAST.maya.id,
    anonymous_id: null,
    object_id: null,
    response_obj: { response },
  }));
});

/** How many votes a person may cast in a poll. People without an entry have one vote. */
export const voteAllowancesOf = eventState((): { poll: number; person: number; votes: number }[] => [
  { poll: 51, person: CAST.priya.id, votes: 3 },
  { poll: 71, person: CAST.maya.id, votes: 4 },
  { poll: 71, person: CAST.tom.id, votes: 0 },
]);

export const proxyResponsesOf = eventState((): { poll: number; person: number; response: unknown }[] => []);

/** Changes a live poll as the staff do, and sends the change to all clients. */
export function updateLivePollGroup(event: SandboxEvent, id: number | string, changes: Partial<LivePollGroup>): void {
  event.publish('livepollgroup.update', Object.assign(findByIdOr404(livePollGroupsOf(event), id), changes));
}
