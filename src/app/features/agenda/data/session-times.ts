interface Timed {
  start: string;
  end: string;
}

export function isOnNow({ start, end }: Timed, now = Date.now()): boolean {
  return Date.parse(start) <= now && now < Date.parse(end);
}

/** Sessions that start together keep their order. */
export function sortByStart<Session extends Timed>(sessions: readonly Session[]): Session[] {
  return sessions
    .map((session) => ({ session, start: Date.parse(session.start) }))
    .sort((a, b) => a.start - b.start)
    .map(({ session }) => session);
}
