import type { PollModel, WireValue } from '@core/api/models/api-models';

/** The questions and messages of a survey or a live poll. */
export interface PollGroup {
  id: number;
  title: string;
  polls: Poll[];
  intermissions: PollIntermission[];
  /** HTML. */
  completion_message: string;
  login_required: boolean;
  livepollgroup: number | null;
}

/** A poll group in a list. For the list of a single module, the app doesn't request the optional fields. */
export interface PollGroupSummary extends Partial<Pick<PollGroup, 'livepollgroup' | 'login_required'>> {
  id: number;
  title: string;
  polls: number[];
}

export interface Poll {
  id: number;
  /** The position among the group's polls and intermissions. */
  order: number;
  title: string;
  poll_type: WireValue<typeof PollModel.PollTypeEnum>;
  /** In a survey, the user can't skip a required poll. */
  required: boolean;
  choicepoll: ChoicePoll | null;
  textpoll: TextPoll | null;
  ratingpoll: RatingPoll | null;
}

export interface ChoicePoll {
  id: number;
  min_choices: number;
  /** Null or 0: no limit. */
  max_choices: number | null;
  choices: PollChoice[];
}

export interface PollChoice {
  id: number;
  order: number;
  text: string;
}

export interface TextPoll {
  id: number;
  /** In UTF-16 code units, like the `length` of a string. */
  character_limit: number;
}

export interface RatingPoll {
  id: number;
  min_rating: number;
  max_rating: number;
  /** Anything but "slider" shows stars, which always start at 1. */
  rating_style: string;
  min_label: string;
  max_label: string;
}

/** A message between the questions. Its id may equal that of a poll. */
export interface PollIntermission {
  id: number;
  order: number;
  /** The whole message, as HTML. */
  title: string;
}

/** A live poll, with the question or message that the staff have put on the audience's screens. */
export interface LivePollGroup {
  id: number;
  /** The ids of poll groups. Only the first is used. */
  pollgroups: number[];
  content_type: 'poll' | 'pollintermission' | null;
  object_id: number | null;
  can_answer: boolean;
}

export interface LivePollingModuleSettings {
  livepollgroup: number | null;
}

/** Text, a rating, or the ids of the selected choices. */
export type PollAnswer = string | number | number[];

export interface PollResponse {
  poll: number;
  person?: number | null;
  anonymous_id?: string | null;
  /** The session in which the answer was given. Some servers omit it. */
  object_id?: number | string | null;
  response_obj: { response: PollAnswer };
}

/**
 * The session, or another object, to which an answer belongs. A `null` field is sent as `null`. An undefined field is
 * not sent.
 */
export interface PollContext {
  objectId?: number | null;
  contentType?: string | null;
}

export interface PollSubmission extends PollContext {
  pollId: number;
  submissionValue: PollAnswer;
}

export interface StoredAnswer {
  submission: PollSubmission;
  /** Whether this is still the user's latest answer. */
  isFinal: boolean;
}

export interface ProxyVotes {
  pollId: number;
  /** One entry for each proxy vote: the answer, or `null` if there is none. */
  responses: (PollAnswer | null)[];
}

/** A poll with its sorted choices and the user's stored answer. */
export interface PollItem {
  poll: Poll;
  /** In display order. */
  choicePollChoices: PollChoice[];
  pollResponse?: PollResponse;
}
