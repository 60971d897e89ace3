import { randomUUID } from 'node:crypto';
import type { AuthTokens, UserAuthInfo } from '@core/authentication/authentication.model';
import { unsignedToken } from '../protocols/json-web-token';
import type { SandboxEvent } from './event';
import type { SandboxPerson } from './people';

const TOKEN_LIFETIME_SECONDS = 86_400;
/** The longest time for which Firebase accepts a custom token. */
const PRESENCE_TOKEN_LIFETIME_SECONDS = 3600;
const DOWNLOAD_TOKEN_LIFETIME_SECONDS = 600;

export interface Login {
  event: SandboxEvent;
  person: SandboxPerson;
  /** Whether the user must still verify a second factor. Until then, requests for the event's records get a 403. */
  awaitsSecondFactor: boolean;
  /**
   * Issued when the second factor is verified. After that, requests for the event's records must send this signature.
   */
  otpSignature?: string;
}

interface Grant {
  login: Login;
  expires: number;
}

/** The tokens that the platform has issued. */
export class Logins {
  private readonly tokens = new Map<string, Grant>();
  private readonly downloadTokens = new Map<string, Grant>();
  private readonly refreshTokens = new Map<string, Login>();
  private readonly presenceTokens = new Map<string, Grant>();
  private readonly portalEventLogins = new WeakMap<Login, Login[]>();

  constructor(private readonly now: () => number) {}

  start(event: SandboxEvent, person: SandboxPerson, meta: Partial<UserAuthInfo['meta']> = {}): UserAuthInfo {
    const login = { event, person, awaitsSecondFactor: meta.mfa_required ?? false };
    return {
      user: { username: person.email, valid_email: person.valid_email },
      auth: { ...this.issueTokens(login), refresh_token: this.issueRefreshToken(login) },
      meta: { mfa_required: false, has_mfa_device: false, ...meta },
    };
  }

  /** Exchanges a refresh token for new tokens. Each refresh token works once. */
  refresh(event: SandboxEvent, refreshToken: string): AuthTokens | undefined {
    const login = this.refreshTokens.get(refreshToken);
    if (!login) return undefined;
    const match = [login, ...(this.portalEventLogins.get(login) ?? [])].find((each) => each.event === event);
    if (!match) return undefined;
    this.refreshTokens.delete(refreshToken);
    return { ...this.issueTokens(match), refresh_token: this.issueRefreshToken(login) };
  }

  /**
   * Logs a portal's user in to one of the portal's events, and returns the access token for that event. The portal's
   * refresh token also renews this access token.
   */
  startFromPortal(from: Login, event: SandboxEvent, person: SandboxPerson): string {
    const login = { event, person, awaitsSecondFactor: false };
    this.portalEventLogins.set(from, [login, ...(this.portalEventLogins.get(from) ?? [])]);
    return this.issueTokens(login).token;
  }

  issueDownloadToken(login: Login): { token: string; expires: string } {
    const token = randomUUID();
    const expires = this.now() + DOWNLOAD_TOKEN_LIFETIME_SECONDS * 1000;
    this.downloadTokens.set(token, { login, expires });
    return { token, expires: new Date(expires).toISOString() };
  }

  byToken(token: string): Login | undefined {
    return this.validLoginOf(this.tokens.get(token));
  }

  byDownloadToken(token: string): Login | undefined {
    return this.validLoginOf(this.downloadTokens.get(token));
  }

  byPresenceToken(token: string): Login | undefined {
    return this.validLoginOf(this.presenceTokens.get(token));
  }

  /** Makes all requests of a logged-in client fail with a 401 until the client refreshes its token. */
  expireTokens(): void {
    this.tokens.clear();
  }

  /** Like `expireTokens`, but clients can't refresh their tokens either. */
  revokeAll(): void {
    this.expireTokens();
    this.refreshTokens.clear();
  }

  private issueRefreshToken(login: Login): string {
    const refreshToken = randomUUID();
    this.refreshTokens.set(refreshToken, login);
    return refreshToken;
  }

  private issueTokens(login: Login): AuthTokens {
    const iat = Math.floor(this.now() / 1000);
    const tokens = {
      token: randomUUID(),
      iat,
      exp: iat + TOKEN_LIFETIME_SECONDS,
      firebase_token: unsignedToken({
        uid: String(login.person.user),
        iat,
        exp: iat + PRESENCE_TOKEN_LIFETIME_SECONDS,
        jti: randomUUID(),
      }),
      ably_channel: login.event.privateChannel(login.person),
    };
    this.tokens.set(tokens.token, { login, expires: tokens.exp * 1000 });
    this.presenceTokens.set(tokens.firebase_token, { login, expires: (iat + PRESENCE_TOKEN_LIFETIME_SECONDS) * 1000 });
    return tokens;
  }

  private validLoginOf(grant: Grant | undefined): Login | undefined {
    return grant && grant.expires > this.now() ? grant.login : undefined;
  }
}
