import type { SessionListItem } from '@features/agenda/data/session.model';

export interface PersonSession extends SessionListItem {
  /** The id of the agenda module that contains the session. */
  module_id: number;
  agenda_name: string;
}

export interface PersonSessions {
  sessions: PersonSession[];
  session_participation: { session: PersonSession }[];
}
