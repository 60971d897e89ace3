/** An event's login on the device, as far as it says where it came from. */
export interface OpenedLogin {
  auth?: { refresh_token?: string | null };
  /** The events whose logins have opened this one. Its own is among them if the user has logged in there as well. */
  opened_by?: string[];
}

type LoginsByEvent = ReadonlyMap<string, OpenedLogin>;

export function openersOf(event: string, logins: LoginsByEvent): string[] {
  const login = logins.get(event);
  if (!login || login.opened_by) return login?.opened_by ?? [];
  // A login that an earlier version stored has no `opened_by`. But a portal shares its refresh token with the events
  // that it opens, so logins with the same token belong together.
  const token = login.auth?.refresh_token;
  const relatedLogins = [...logins].filter(
    ([name, { auth, opened_by }]) => name !== event && !opened_by && !!token && auth?.refresh_token === token,
  );
  return relatedLogins.length > 0 ? relatedLogins.map(([name]) => name) : [event];
}

/** The events whose logins end with a logout in these: the portals that led there, and whatever those have opened. */
export function findLoginsToEnd(events: string[], logins: LoginsByEvent): Set<string> {
  const ending = new Set(events);
  // The loop also visits what it adds itself, and so finds the portals of portals.
  for (const event of ending) {
    for (const opener of openersOf(event, logins)) if (logins.has(opener)) ending.add(opener);
  }
  for (const event of ending) {
    for (const name of logins.keys()) {
      const openers = openersOf(name, logins);
      if (openers.includes(event) && !openers.includes(name)) ending.add(name);
    }
  }
  return ending;
}
