import type { OrderingConfig } from '@core/api/models/ordering.model';
import type { PersonInline } from '@core/people/person-inline.model';

export interface Challenge {
  id: number;
  module: number;
  title: string;
  /** HTML. */
  description: string | null;
  image: string | null;
  points_awarded: number;
  /** 0 or absent for no limit. */
  attempts_limit?: number | null;
  /** Hidden challenges aren't listed, but count in the user's statistics. */
  hidden: boolean;
}

export interface ChallengeCompletion {
  challenge: number;
  date_created: string;
}

/** One attempt by the user to solve a challenge. `challenge` is the challenge's id. */
export interface ChallengeAttempt {
  challenge: number;
}

export interface GamificationProgress {
  rank: number;
  score: number;
}

export interface LeaderboardEntry {
  position: number;
  /** The person id. */
  person: number;
  person_inline: PersonInline;
  score: number;
}

export interface ChallengeModuleSettings {
  id: number;
  /**
   * Whether users can enter a code without selecting a challenge first. The server checks the code against all
   * challenges of the module.
   */
  allow_answer_all: boolean;
  /** Whether the user's statistics count the challenges of all modules. */
  share_stats_for_all: boolean;
  /** HTML. */
  presenter_blurb: string | null;
  challenge_ordering: OrderingConfig;
  /** The ids of the challenges in the organiser's custom order. */
  challenges: number[];
}

export interface ScoredCode {
  points_scored: number;
}

/**
 * A single score for a challenge's own code. For a module-wide code, a list with a score for each completed challenge.
 */
export type CodeResponseBody = ScoredCode | ScoredCode[];

export interface WrongCode {
  last_attempt?: boolean;
  attempts_used?: number;
}

/** The server's response to a code, whether it was right or not. */
export interface CodeSubmissionResult {
  /** 0: no response. */
  status: number;
  body: CodeResponseBody | null;
  error: WrongCode | null;
}
