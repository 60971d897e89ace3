import type { SessionListItem } from '@features/agenda/data/session.model';

export interface PersonSession extends SessionListItem {
  /** The agenda module that holds the session. */
  module_id: number;
  agenda_name: string;
}

export interface PersonSessions {
  sessions: PersonSession[];
  session_participation: { session: PersonSession }[];
}
