import { randomUUID } from 'node:crypto';
import type { AuthTokens, UserAuthInfo } from '@core/authentication/authentication.model';
import { unsignedToken } from '../protocols/json-web-token';
import type { SandboxEvent } from './event';
import type { SandboxPerson } from './people';

const TOKEN_SECONDS = 86_400;
/** Firebase takes no custom token that is older. */
const PRESENCE_TOKEN_SECONDS = 3600;
const DOWNLOAD_TOKEN_SECONDS = 600;

export interface Login {
  event: SandboxEvent;
  person: SandboxPerson;
  /** True until the second factor has been shown; the event's records are refused meanwhile. */
  awaitsSecondFactor: boolean;
  /** What the second factor was answered with. From then on, the event's records are given only to requests that carry it. */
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
  private readonly handedOver = new WeakMap<Login, Login[]>();

  constructor(private readonly now: () => number) {}

  start(event: SandboxEvent, person: SandboxPerson, meta: Partial<UserAuthInfo['meta']> = {}): UserAuthInfo {
    const login = { event, person, awaitsSecondFactor: meta.mfa_required ?? false };
    return {
      user: { username: person.email, valid_email: person.valid_email },
      auth: { ...this.issue(login), refresh_token: this.issueRefreshToken(login) },
      meta: { mfa_required: false, has_mfa_device: false, ...meta },
    };
  }

  /** Takes each refresh token once, and answers with the next. */
  refresh(event: SandboxEvent, refreshToken: string): AuthTokens | undefined {
    const login = this.refreshTokens.get(refreshToken);
    if (!login) return undefined;
    const match = [login, ...(this.handedOver.get(login) ?? [])].find((each) => each.event === event);
    if (!match) return undefined;
    this.refreshTokens.delete(refreshToken);
    return { ...this.issue(match), refresh_token: this.issueRefreshToken(login) };
  }

  /** A token for an event that a portal leads to. The portal's refresh token renews it from then on. */
  handOver(from: Login, event: SandboxEvent, person: SandboxPerson): string {
    const login = { event, person, awaitsSecondFactor: false };
    this.handedOver.set(from, [login, ...(this.handedOver.get(from) ?? [])]);
    return this.issue(login).token;
  }

  issueDownloadToken(login: Login): { token: string; expires: string } {
    const token = randomUUID();
    const expires = this.now() + DOWNLOAD_TOKEN_SECONDS * 1000;
    this.downloadTokens.set(token, { login, expires });
    return { token, expires: new Date(expires).toISOString() };
  }

  byToken(token: string): Login | undefined {
    return this.whileValid(this.tokens.get(token));
  }

  byDownloadToken(token: string): Login | undefined {
    return this.whileValid(this.downloadTokens.get(token));
  }

  byPresenceToken(token: string): Login | undefined {
    return this.whileValid(this.presenceTokens.get(token));
  }

  /** The next request of every client is refused with 401, and a refresh mends that. */
  expireTokens(): void {
    this.tokens.clear();
  }

  /** Like `expireTokens`, but the refresh is refused too. */
  revokeAll(): void {
    this.expireTokens();
    this.refreshTokens.clear();
  }

  private issueRefreshToken(login: Login): string {
    const refreshToken = randomUUID();
    this.refreshTokens.set(refreshToken, login);
    return refreshToken;
  }

  private issue(login: Login): AuthTokens {
    const iat = Math.floor(this.now() / 1000);
    const tokens = {
      token: randomUUID(),
      iat,
      exp: iat + TOKEN_SECONDS,
      firebase_token: unsignedToken({
        uid: String(login.person.user),
        iat,
        exp: iat + PRESENCE_TOKEN_SECONDS,
        jti: randomUUID(),
      }),
      ably_channel: login.event.privateChannel(login.person),
    };
    this.tokens.set(tokens.token, { login, expires: tokens.exp * 1000 });
    this.presenceTokens.set(tokens.firebase_token, { login, expires: (iat + PRESENCE_TOKEN_SECONDS) * 1000 });
    return tokens;
  }

  private whileValid(grant: Grant | undefined): Login | undefined {
    return grant && grant.expires > this.now() ? grant.login : undefined;
  }
}
