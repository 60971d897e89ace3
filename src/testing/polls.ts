import type { Poll, PollGroup } from '@features/engagement/polls/data/poll.model';

/** Returns a poll. By default, it asks for text of up to ten characters. */
export function newPoll(id: number, fields: Partial<Poll> = {}): Poll {
  const parts = { textpoll: { id, character_limit: 10 }, choicepoll: null, ratingpoll: null };
  return { id, order: id, title: `Question ${id}`, poll_type: 'text', required: false, ...parts, ...fields };
}

export function newPollGroup(fields: Partial<PollGroup> = {}): PollGroup {
  const rules = { completion_message: '', login_required: false, livepollgroup: null };
  return { id: 5, title: 'Feedback', polls: [newPoll(1), newPoll(2)], intermissions: [], ...rules, ...fields };
}
