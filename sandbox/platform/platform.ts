import type { Environment } from '@environments/environment.model';
import { DateTime, Duration, type DurationLikeObject } from 'luxon';
import { PresenceServer } from '../protocols/presence';
import { RealtimeServer } from '../protocols/realtime';
import { BLUEPRINTS, type Blueprint } from './blueprints';
import { SandboxEvent } from './event';
import { Logins } from './logins';
import { Traffic } from './traffic';

const MEETING_HOST = 'meet.localhost';

export interface PlatformOptions {
  /** The time at which the clock starts. By default, the real time. */
  now?: string;
  /** The events' time zone. By default, this machine's. */
  zone?: string;
  /** Set to not print e-mails to the console. */
  quiet?: boolean;
}

export interface Mail {
  to: string;
  subject: string;
  body: string;
}

/** The state of the sandbox. Tests control the sandbox through this object. */
export class Platform {
  /** Where the app is served. */
  readonly origin: string;
  /** Where the platform itself is served: the API, pictures, storage and sockets. */
  readonly apiOrigin: string;
  /** The platform's server under another host name, for the pages of third parties. */
  readonly thirdPartyOrigin: string;
  /**
   * The platform's server under a third host name, for the meeting service. The app opens links to this service
   * differently from other links.
   */
  readonly meetingOrigin: string;
  /** The settings that the app gets as `appConfig.json`. */
  config: Partial<Environment>;
  readonly logins = new Logins(() => this.now().toMillis());
  readonly traffic = new Traffic();
  readonly realtime = new RealtimeServer(() => this.now().toMillis());
  readonly presence = new PresenceServer(
    () => this.now().toMillis(),
    (token) => this.logins.byPresenceToken(token)?.person.user,
  );
  readonly outbox: Mail[] = [];
  /** Set to reject WebSockets, as some networks' proxies do. */
  blocksWebSockets = false;
  private readonly events = new Map<string, SandboxEvent>();
  private clockShift: number;

  constructor(
    ports: { app: number; api: number },
    private readonly options: PlatformOptions,
  ) {
    this.origin = `http://localhost:${ports.app}`;
    this.apiOrigin = `http://localhost:${ports.api}`;
    this.thirdPartyOrigin = `http://127.0.0.1:${ports.api}`;
    this.meetingOrigin = `http://${MEETING_HOST}:${ports.api}`;
    this.clockShift = options.now ? Date.parse(options.now) - Date.now() : 0;
    this.config = {
      API_URL: `${this.apiOrigin}/api/`,
      SITE_URL: `${this.origin}/`,
      PV_MEDIA_URL: `${this.apiOrigin}/pictures/`,
      ZOOM_EMBED_URL: `${this.thirdPartyOrigin}/`,
      meetingUrl: MEETING_HOST,
      socialNetworkUrls: {
        facebook: `${this.thirdPartyOrigin}/outside/social/facebook/`,
        instagram: `${this.thirdPartyOrigin}/outside/social/instagram/`,
        linkedin: `${this.thirdPartyOrigin}/outside/social/linkedin/`,
        snapchat: `${this.thirdPartyOrigin}/outside/social/snapchat/`,
        snapcodes: `${this.thirdPartyOrigin}/outside/social/snapchat/`,
        twitter: `${this.thirdPartyOrigin}/outside/social/twitter/`,
        youtube: `${this.thirdPartyOrigin}/outside/social/youtube/`,
      },
      videoStreamUrl: `${this.apiOrigin}/streams/`,
      preProductionHosts: ['localhost'],
      realtimeClientOptions: {
        endpoint: 'localhost',
        port: ports.api,
        tls: false,
        disconnectedRetryTimeout: 1000,
        // Without this option, a client that connects slowly sends requests to Ably's hosts to check the network.
        disableConnectivityCheck: true,
        wsConnectivityCheckUrl: `ws://localhost:${ports.api}/`,
      },
    };
    for (const [name, blueprint] of Object.entries(BLUEPRINTS)) this.addEvent(name, blueprint);
  }

  now(): DateTime {
    return DateTime.fromMillis(Date.now() + this.clockShift, { zone: this.options.zone });
  }

  /** Moves the clock of the platform and its services, but not the clock in the browser. */
  advanceClock(time: DurationLikeObject): void {
    this.clockShift += Duration.fromObject(time).toMillis();
    this.realtime.checkTokens();
  }

  addEvent(name: string, blueprint: Blueprint): SandboxEvent {
    const event = new SandboxEvent(this, name, blueprint);
    this.events.set(name, event);
    return event;
  }

  findEvent(name: string): SandboxEvent | undefined {
    return this.events.get(name);
  }

  event(name: string): SandboxEvent {
    const event = this.findEvent(name);
    if (!event) throw new Error(`The sandbox has no event "${name}".`);
    return event;
  }

  sendMail(mail: Mail): void {
    this.outbox.push(mail);
    if (!this.options.quiet) console.log(`\n✉ To ${mail.to}: ${mail.subject}\n  ${mail.body}\n`);
  }
}
