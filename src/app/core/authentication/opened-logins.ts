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
  // Earlier versions did not note it, but a portal's refresh token goes along to the events that it opens.
  const token = login.auth?.refresh_token;
  const kin = [...logins].filter(
    ([name, { auth, opened_by }]) => name !== event && !opened_by && !!token && auth?.refresh_token === token,
  );
  return kin.length > 0 ? kin.map(([name]) => name) : [event];
}

/** The events whose logins end with a logout in one: the portals that led there, and whatever those have opened. */
export function endingWith(event: string, logins: LoginsByEvent): Set<string> {
  const ending = new Set([event]);
  // What is added to a set while it is walked gets its turn too.
  for (const each of ending) {
    for (const opener of openersOf(each, logins)) if (logins.has(opener)) ending.add(opener);
  }
  for (const each of ending) {
    for (const name of logins.keys()) {
      const openers = openersOf(name, logins);
      if (openers.includes(each) && !openers.includes(name)) ending.add(name);
    }
  }
  return ending;
}
