import type { CursorPage } from '@core/api/http/api.model';
import type { QandaModel, WireValue } from '@core/api/models/api-models';
import type { OrderingConfig } from '@core/api/models/ordering.model';

/** The settings of a Q&A. Its questions are loaded separately. */
export interface QandaSession {
  id: number;
  name: string;
  display_order: WireValue<typeof QandaModel.DisplayOrderEnum>;
  voting_enabled: boolean;
  display_names: boolean;
  display_date: boolean;
  display_company_name: boolean;
  display_vote_count: boolean;
  /** The maximum number of questions per participant. Null or 0: no limit. */
  questions_limit: number | null;
  login_required: boolean;
  is_moderated: boolean;
  /** Despite its name, `false` hides the questions on all screens. */
  display_on_mobile: boolean;
}

export interface QandaQuestion {
  id: number;
  qanda: number;
  text: string;
  display_name: string;
  company: string;
  created: string;
  num_votes: number;
  /** The author's person id, not their account's id. */
  asked_by: number | null;
  anonymous_id: string | null;
  /** Whether a moderator has approved the question. */
  is_visible: boolean;
  archived: boolean;
  answered: boolean;
}

export interface QandaVote {
  question: number;
  person: number | null;
  anonymous_id: string | null;
}

export interface QandaModuleSettings {
  id: number;
  /** "specific" lists only `qandas`; anything else lists every Q&A of the event. */
  display: string;
  /** The ids of the Q&As, in the order that applies if the organiser has chosen a custom order. */
  qandas: number[];
  qanda_ordering: OrderingConfig;
}

export interface QandaQuestionPage extends CursorPage<QandaQuestion> {
  /** The URL from which the page was loaded, including the query. */
  currentUrl: string;
}

export interface QandaQuestionBundle {
  question: QandaQuestion;
  isUsersQuestion: boolean;
  userHasVoted: boolean;
}

/** The author of questions and votes: the logged-in person, or else the device. */
export interface Participant {
  personId?: number;
  anonymousToken?: string;
}
