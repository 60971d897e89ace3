import { inject, Service } from '@angular/core';
import { PortalService } from '@core/app/portal/portal.service';
import { AUTH_STORAGE_KEYS } from '@core/device/storage/auth-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';
import { tabStorage } from '@core/device/storage/tab-storage';
import { environment } from '@environments/environment';
import type { UserAuthInfo } from './authentication.model';
import { isIssuedBy } from './issued-by';
import { findLoginsToEnd, openersOf, type OpenedLogin } from './opened-logins';

/** Earlier releases kept one login for all events. This may go once the server renews no such login any more. */
const LEGACY_KEY = 'pv-token';

/** What may be found on the device: a record of this version, of an earlier one, or a damaged one. */
type StoredLogin = Partial<UserAuthInfo> & OpenedLogin & { refresh_token?: string; api_url?: string };

/** An event's login as the device keeps it. Every tab shares it, so it is read afresh each time. */
@Service()
export class StoredLoginService {
  private readonly portals = inject(PortalService);
  private readonly storage = inject(StorageService);

  read(appName: string): UserAuthInfo | undefined {
    const { user, auth, meta } = this.find(appName) ?? {};
    if (!user || typeof auth?.token !== 'string') return undefined;
    return { user, auth, meta: meta ?? { mfa_required: false, has_mfa_device: false } };
  }

  /** Another tab may have logged in as somebody else since. */
  belongsToOtherUser(appName: string, login: UserAuthInfo | undefined): boolean {
    const stored = this.read(appName);
    return !!stored && stored.user.username !== login?.user.username;
  }

  readRefreshToken(appName: string, login: UserAuthInfo | undefined): string | undefined {
    const stored = this.belongsToOtherUser(appName, login) ? undefined : this.find(appName);
    return stored?.auth?.refresh_token ?? stored?.refresh_token;
  }

  /** The login that is held, if another tab has renewed it. */
  findRenewed(appName: string, { user, auth }: UserAuthInfo): UserAuthInfo | undefined {
    const stored = this.read(appName);
    const isRenewed =
      stored?.user.username === user.username && stored.auth.token !== auth.token && stored.auth.iat >= auth.iat;
    return isRenewed ? stored : undefined;
  }

  /** For a login that a portal hands over, `portal` names it. */
  write(appName: string, userAuthInfo: UserAuthInfo, portal?: string): void {
    this.endOtherUsersLogins(appName, userAuthInfo);
    const openers = openersOf(appName, this.findAll());
    const opener = portal ?? openers[0] ?? appName;
    this.put(appName, { ...userAuthInfo, opened_by: [...new Set([...openers, opener])] });
    // The token that has led to this sign-in, and that the portal hands over as well, may have run out by now.
    const signIn = portal && this.storage.getFromStorage(AUTH_STORAGE_KEYS.presence(portal));
    if (signIn) this.storage.setStorageItem(AUTH_STORAGE_KEYS.presence(appName), signIn);
  }

  /** Whoever enters an event logged in, or logs in there, ends everybody else's logins that lead to it. */
  endOtherUsersLogins(appName: string, { user: { username } }: UserAuthInfo): void {
    if (this.read(appName)?.user.username === username) return;
    const others = new Map([...this.findAll()].filter(([, login]) => login.user?.username !== username));
    // The event's login names the portal that has opened it. After "Cancel" it is gone, but the way back is still
    // there.
    const portals = this.portals.findPortalsAbove(appName).filter((portal) => others.has(portal));
    this.end([appName, ...portals], others);
  }

  /**
   * Adds the server's address to a login that an earlier version stored without it. Call this once the server has
   * accepted the login, and so must have given it.
   */
  addServerUrl(appName: string): void {
    const login = this.find(appName);
    if (login && !login.api_url) this.put(appName, login);
  }

  /**
   * Changes one part of what is stored, unless another tab has logged out since, or in as somebody else. A refresh
   * token may be good for one renewal, and a portal shares it with the events that it opens. So a new one replaces the
   * old in all of them.
   */
  update(appName: string, login: UserAuthInfo, part: keyof UserAuthInfo): void {
    const stored = this.read(appName);
    if (stored?.user.username !== login.user.username) return;
    const changed: UserAuthInfo = { ...stored, [part]: login[part] };
    const oldRefreshToken = stored.auth.refresh_token;
    const refresh_token = changed.auth.refresh_token;
    this.write(appName, changed);
    if (!oldRefreshToken || oldRefreshToken === refresh_token) return;
    for (const [name, login] of this.findAll())
      if (login.auth?.refresh_token === oldRefreshToken)
        this.put(name, { ...login, auth: { ...login.auth, refresh_token } });
  }

  /** After a logout: a portal and the events that it has opened end together, or the next person would be let in. */
  remove(appName: string, staysInPortal?: boolean): void {
    // If the server has refused the login, "Cancel" on the login page ends none. The mark of the refusal then stays, as
    // it keeps that person's drafts.
    if (!staysInPortal || this.find(appName)) this.storage.removeFromStorage(AUTH_STORAGE_KEYS.loginRejected(appName));
    // With this login gone, `end` does not find the portal that led here, whose login then stays.
    if (staysInPortal) this.removeLogin(appName);
    const ended = this.end([appName], this.findAll());
    if (staysInPortal) return;
    for (const key of [...ended].map(AUTH_STORAGE_KEYS.drafts)) {
      tabStorage(key).remove();
      tabStorage(key, { outlivesTab: true }).remove();
    }
  }

  /** Removes a login that the server refuses, but not one that another tab has made since. */
  removeRejected(appName: string, rejected: UserAuthInfo | undefined): void {
    const stored = this.read(appName);
    const isNewer = !!stored && !!rejected && stored.auth.iat > rejected.auth.iat;
    if (isNewer || this.belongsToOtherUser(appName, rejected)) return;
    // This comes first, or other tabs would take the missing login for a logout.
    if (stored) this.storage.setStorageItem(AUTH_STORAGE_KEYS.loginRejected(appName), true);
    this.removeLogin(appName);
  }

  private end(events: [string, ...string[]], logins: Map<string, StoredLogin>): Set<string> {
    const ending = findLoginsToEnd(events, logins);
    for (const name of ending) {
      this.removeLogin(name);
      // Not for the first event, where the next user may have dismissed the prompt by now.
      if (name !== events[0]) this.storage.removeFromStorage(AUTH_STORAGE_KEYS.mfaDismissed(name));
    }
    for (const [name, login] of logins) {
      const openers = login.opened_by?.filter((opener) => !ending.has(opener));
      if (!ending.has(name) && openers?.length !== login.opened_by?.length) {
        this.put(name, { ...login, opened_by: openers });
      }
    }
    return ending;
  }

  private removeLogin(appName: string): void {
    this.storage.removeFromStorage(LEGACY_KEY);
    this.storage.removeFromStorage(AUTH_STORAGE_KEYS.appUserAuthInfo(appName));
    this.storage.removeFromStorage(AUTH_STORAGE_KEYS.presence(appName));
  }

  private put(appName: string, login: StoredLogin): void {
    const record = { ...login, api_url: environment.API_URL };
    this.storage.setStorageItem(AUTH_STORAGE_KEYS.appUserAuthInfo(appName), record);
    this.storage.removeFromStorage(AUTH_STORAGE_KEYS.loginRejected(appName));
  }

  private findAll(): Map<string, StoredLogin> {
    const ending = AUTH_STORAGE_KEYS.appUserAuthInfo('');
    const logins = new Map<string, StoredLogin>();
    for (const key of this.storage.findKeys(ending)) {
      const appName = key.slice(0, -ending.length);
      const login = this.find(appName);
      if (login) logins.set(appName, login);
    }
    return logins;
  }

  private find(appName: string): StoredLogin | undefined {
    const key = AUTH_STORAGE_KEYS.appUserAuthInfo(appName);
    const login = (this.storage.getFromStorage(key) ?? this.storage.getFromStorage(LEGACY_KEY)) as
      StoredLogin | undefined;
    return login && isIssuedBy(environment.API_URL, login) ? login : undefined;
  }
}
