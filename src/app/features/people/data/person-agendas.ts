import type { SessionWithExpanded } from '@features/agenda/data/session.model';
import type { PersonSessions } from './person-sessions.model';

export interface PersonAgenda {
  module: { id: number; name: string };
  sessions: SessionWithExpanded[];
}

/**
 * Groups a person's sessions by agenda, in the order in which the agendas first appear. Lists a session once, even if
 * the person has two roles in it.
 */
export function groupByAgenda({ sessions, session_participation }: PersonSessions): PersonAgenda[] {
  const agendas = new Map<number, PersonAgenda>();
  for (const slim of [...sessions, ...session_participation.map(({ session }) => session)]) {
    const agenda = agendas.get(slim.module_id) ?? {
      module: { id: slim.module_id, name: slim.agenda_name },
      sessions: [],
    };
    if (!agenda.sessions.some((listed) => listed.slim.id === slim.id)) agenda.sessions.push({ slim });
    agendas.set(slim.module_id, agenda);
  }
  return [...agendas.values()];
}
