import { inject, Service } from '@angular/core';
import { PortalService } from '@core/app/portal/portal.service';
import { AUTH_STORAGE_KEYS } from '@core/device/storage/auth-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';
import { tabStorage } from '@core/device/storage/tab-storage';
import { environment } from '@environments/environment';
import type { UserAuthInfo } from './authentication.model';
import { isIssuedBy } from './issued-by';
import { findLoginsToEnd, openersOf, type OpenedLogin } from './opened-logins';

/**
 * Earlier releases stored one login for all events under this key. Remove this constant once the server no longer
 * renews such logins.
 */
const LEGACY_KEY = 'pv-token';

/** A stored record, which may be damaged or from an earlier version. */
type StoredLogin = Partial<UserAuthInfo> & OpenedLogin & { refresh_token?: string; api_url?: string };

/**
 * Reads and writes the login that the device stores for each event. All tabs share the stored login, so this service
 * never caches it.
 */
@Service()
export class StoredLoginService {
  private readonly portals = inject(PortalService);
  private readonly storage = inject(StorageService);

  read(appName: string): UserAuthInfo | undefined {
    const { user, auth, meta } = this.find(appName) ?? {};
    if (!user || typeof auth?.token !== 'string') return undefined;
    return { user, auth, meta: meta ?? { mfa_required: false, has_mfa_device: false } };
  }

  /** Whether another tab has logged in as a user other than the user of `login`. */
  belongsToOtherUser(appName: string, login: UserAuthInfo | undefined): boolean {
    const stored = this.read(appName);
    return !!stored && stored.user.username !== login?.user.username;
  }

  readRefreshToken(appName: string, login: UserAuthInfo | undefined): string | undefined {
    const stored = this.belongsToOtherUser(appName, login) ? undefined : this.find(appName);
    return stored?.auth?.refresh_token ?? stored?.refresh_token;
  }

  /** Returns the stored login if another tab has renewed the given login. */
  findRenewed(appName: string, { user, auth }: UserAuthInfo): UserAuthInfo | undefined {
    const stored = this.read(appName);
    const isRenewed =
      stored?.user.username === user.username && stored.auth.token !== auth.token && stored.auth.iat >= auth.iat;
    return isRenewed ? stored : undefined;
  }

  /** If a portal passes its login on to the event, pass the portal's name as `portal`. */
  write(appName: string, userAuthInfo: UserAuthInfo, portal?: string): void {
    this.endOtherUsersLogins(appName, userAuthInfo);
    const openers = openersOf(appName, this.findAll());
    const opener = portal ?? openers[0] ?? appName;
    this.put(appName, { ...userAuthInfo, opened_by: [...new Set([...openers, opener])] });
    // Reuses the portal's session in the presence database, because the token for a new sign-in may have expired.
    const signIn = portal && this.storage.getFromStorage(AUTH_STORAGE_KEYS.presence(portal));
    if (signIn) this.storage.setStorageItem(AUTH_STORAGE_KEYS.presence(appName), signIn);
  }

  /**
   * Call when a user logs in to an event, or opens it while logged in. Ends other users' logins in the event and in the
   * portals above it.
   */
  endOtherUsersLogins(appName: string, { user: { username } }: UserAuthInfo): void {
    if (this.read(appName)?.user.username === username) return;
    const others = new Map([...this.findAll()].filter(([, login]) => login.user?.username !== username));
    // Doesn't use the stored login's `opened_by` to find the portals. After "Cancel" on the login page, the event has
    // no stored login, but the user can still go back to the portals.
    const portals = this.portals.findPortalsAbove(appName).filter((portal) => others.has(portal));
    this.end([appName, ...portals], others);
  }

  /**
   * Adds the server's address to a login that an earlier version stored without it. Call this after the server has
   * accepted the login, because that proves that this server issued it.
   */
  addServerUrl(appName: string): void {
    const login = this.find(appName);
    if (login && !login.api_url) this.put(appName, login);
  }

  /**
   * Updates one part of the stored login, unless another tab has logged out or logged in as another user. A portal
   * shares its refresh token with the events that it opens, and the token may be valid only once. So a new refresh
   * token replaces the old one in all these logins.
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

  /**
   * Call after a logout. Also ends the logins of the portal that opened the event, and of all other events that this
   * portal opened. Otherwise, the device's next user could open them. Set `staysInPortal` to keep the portal's login.
   */
  remove(appName: string, staysInPortal?: boolean): void {
    // If the user cancels the login page (`staysInPortal`) after the server has rejected their login, keeps
    // `loginRejected`. Otherwise, `DraftStore` would delete their drafts.
    if (!staysInPortal) this.storage.removeFromStorage(AUTH_STORAGE_KEYS.loginRejected(appName));
    // Removes this event's login first, because `end` would find the portal's name in it, and end the portal's login,
    // too.
    if (staysInPortal) this.removeLogin(appName);
    const ended = this.end([appName], this.findAll());
    if (staysInPortal) return;
    for (const key of [...ended].map(AUTH_STORAGE_KEYS.drafts)) {
      tabStorage(key).remove();
      tabStorage(key, { outlivesTab: true }).remove();
    }
  }

  /** Removes a login that the server has rejected, but not a newer login from another tab. */
  removeRejected(appName: string, rejected: UserAuthInfo | undefined): void {
    const stored = this.read(appName);
    const isNewer = !!stored && !!rejected && stored.auth.iat > rejected.auth.iat;
    if (isNewer || this.belongsToOtherUser(appName, rejected)) return;
    // Set `loginRejected` before the login is removed. Otherwise, other tabs would treat the missing login as a logout.
    if (stored) this.storage.setStorageItem(AUTH_STORAGE_KEYS.loginRejected(appName), true);
    this.removeLogin(appName);
  }

  private end(events: [string, ...string[]], logins: Map<string, StoredLogin>): Set<string> {
    const ending = findLoginsToEnd(events, logins);
    for (const name of ending) {
      this.removeLogin(name);
      // Shows the two-factor prompt again to the next user of these events. Skips `events[0]`, where another user may
      // just have logged in and dismissed the prompt.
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
    // Single sign-on stores the login before its second factor is entered. Until then, keeps `loginRejected`.
    // Otherwise, `DraftStore` would delete the user's drafts at a reload.
    if (!login.meta?.mfa_required) this.storage.removeFromStorage(AUTH_STORAGE_KEYS.loginRejected(appName));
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
