interface Timed {
  start: string;
  end: string;
}

export function isOnNow({ start, end }: Timed, now = Date.now()): boolean {
  return Date.parse(start) <= now && now < Date.parse(end);
}

const HOUR_MS = 60 * 60 * 1000;

const hasBegun = (sessions: readonly Timed[], now: number) => sessions.some(({ start }) => Date.parse(start) <= now);

/**
 * Where today's list opens: at what is on or, in a break, at what comes next. What began over an hour ago counts only
 * until something that began later has ended, or an exhibition would hold the list all day.
 */
export function findPresent<Session extends Timed>(
  sessions: readonly Session[],
  now = Date.now(),
): Session | undefined {
  if (!hasBegun(sessions, now)) return undefined;
  const ended = sessions.filter(({ end }) => Date.parse(end) <= now).map(({ start }) => Date.parse(start));
  const from = Math.min(now - HOUR_MS, Math.max(...ended));
  return sessions.find(({ start, end }) => Date.parse(end) > now && Date.parse(start) >= from);
}

/**
 * The same among one's own: whoever is in a session is in it to its end. Only a long one, such as an exhibition, counts
 * until something that began later has taken them elsewhere.
 */
export function findOwnPresent<Session extends Timed>(
  sessions: readonly Session[],
  now = Date.now(),
): Session | undefined {
  if (!hasBegun(sessions, now)) return undefined;
  const lastBegun = Math.max(...sessions.map(({ start }) => Date.parse(start)).filter((start) => start <= now));
  const isLeft = ({ start, end }: Timed) =>
    Date.parse(end) - Date.parse(start) > 4 * HOUR_MS && Date.parse(start) < lastBegun;
  const lasting = sessions.filter(({ end }) => Date.parse(end) > now);
  return lasting.find((session) => !isLeft(session)) ?? lasting[0];
}

/** Sessions that start together keep their order. */
export function sortByStart<Session extends Timed>(sessions: readonly Session[]): Session[] {
  return sessions
    .map((session) => ({ session, start: Date.parse(session.start) }))
    .sort((a, b) => a.start - b.start)
    .map(({ session }) => session);
}
