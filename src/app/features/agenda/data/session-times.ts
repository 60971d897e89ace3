interface TimeRange {
  start: string;
  end: string;
}

export function isOnNow({ start, end }: TimeRange, now = Date.now()): boolean {
  return Date.parse(start) <= now && now < Date.parse(end);
}

const HOUR_MS = 60 * 60 * 1000;

const hasBegun = (sessions: readonly TimeRange[], now: number) =>
  sessions.some(({ start }) => Date.parse(start) <= now);

/**
 * Returns the session to which today's list scrolls as it opens: the current session or, during a break, the next
 * session. Skips a session that began over an hour ago if a session that began later has already ended. Otherwise, the
 * list would scroll to an all-day exhibition at any time of the day.
 */
export function findCurrentSession<Session extends TimeRange>(
  sessions: readonly Session[],
  now = Date.now(),
): Session | undefined {
  if (!hasBegun(sessions, now)) return undefined;
  const startsOfEndedSessions = sessions
    .filter(({ end }) => Date.parse(end) <= now)
    .map(({ start }) => Date.parse(start));
  const minStart = Math.min(now - HOUR_MS, Math.max(...startsOfEndedSessions));
  return sessions.find(({ start, end }) => Date.parse(end) > now && Date.parse(start) >= minStart);
}

/**
 * Like `findCurrentSession`, for the sessions in the user's schedule. Assumes that the user stays in each session until
 * it ends, but leaves a session of over four hours, such as an exhibition, when another session begins.
 */
export function findCurrentOwnSession<Session extends TimeRange>(
  sessions: readonly Session[],
  now = Date.now(),
): Session | undefined {
  if (!hasBegun(sessions, now)) return undefined;
  const lastStart = Math.max(...sessions.map(({ start }) => Date.parse(start)).filter((start) => start <= now));
  const hasLeft = ({ start, end }: TimeRange) =>
    Date.parse(end) - Date.parse(start) > 4 * HOUR_MS && Date.parse(start) < lastStart;
  const unfinishedSessions = sessions.filter(({ end }) => Date.parse(end) > now);
  return unfinishedSessions.find((session) => !hasLeft(session)) ?? unfinishedSessions[0];
}

/** Sessions with the same start keep their order. */
export function sortByStart<Session extends TimeRange>(sessions: readonly Session[]): Session[] {
  return sessions
    .map((session) => ({ session, start: Date.parse(session.start) }))
    .sort((a, b) => a.start - b.start)
    .map(({ session }) => session);
}
