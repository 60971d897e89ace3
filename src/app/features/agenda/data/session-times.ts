interface Timed {
  start: string;
  end: string;
}

export function isOnNow({ start, end }: Timed, now = Date.now()): boolean {
  return Date.parse(start) <= now && now < Date.parse(end);
}

const HOUR_MS = 60 * 60 * 1000;

/**
 * Where today's list opens: at what is on or, in a break, at what comes next. What began over an hour ago counts only
 * until something that began later has ended, or an exhibition would hold the list all day.
 */
export function findPresent<Session extends Timed>(
  sessions: readonly Session[],
  now = Date.now(),
): Session | undefined {
  if (!sessions.some(({ start }) => Date.parse(start) <= now)) return undefined;
  const ended = sessions.filter(({ end }) => Date.parse(end) <= now).map(({ start }) => Date.parse(start));
  const from = Math.min(now - HOUR_MS, Math.max(...ended));
  return sessions.find(({ start, end }) => Date.parse(end) > now && Date.parse(start) >= from);
}

/** The same among one's own, where nothing takes the place of a long session that one is in, unless it lasts all day. */
export function findOwnPresent<Session extends Timed>(sessions: readonly Session[]): Session | undefined {
  const lastsAllDay = ({ start, end }: Timed) => Date.parse(end) - Date.parse(start) > 8 * HOUR_MS;
  const present = sessions.find(
    (session) => Date.parse(session.end) > Date.now() && !(isOnNow(session) && lastsAllDay(session)),
  );
  return present === sessions[0] ? undefined : present;
}

/** Sessions that start together keep their order. */
export function sortByStart<Session extends Timed>(sessions: readonly Session[]): Session[] {
  return sessions
    .map((session) => ({ session, start: Date.parse(session.start) }))
    .sort((a, b) => a.start - b.start)
    .map(({ session }) => session);
}
