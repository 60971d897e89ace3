/** The fields of an event's stored login that tell which portals passed the login on to the event. */
export interface OpenedLogin {
  auth?: { refresh_token?: string | null };
  /**
   * The url names of the portals that logged the user in to this event. Includes the event's own name if the user has
   * also logged in directly.
   */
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

/**
 * Returns all events whose logins must end together with the logins of `events`: the portals that opened `events`, and
 * all other events that these portals opened.
 */
export function findLoginsToEnd(events: string[], logins: LoginsByEvent): Set<string> {
  const ending = new Set(events);
  // The loop also visits the portals that it adds, and so finds the portals above them.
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
