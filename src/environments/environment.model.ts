/** Every deployment setting. `assets/data/appConfig.json` may override any that is read after start-up. */
export interface Environment {
  /** Base URL of the REST interface, with its trailing slash. */
  API_URL: string;
  /** Public base URL of the web app, with its trailing slash. */
  SITE_URL: string;
  /** Base URL of the media host; only its images are given size parameters. */
  PV_MEDIA_URL: string;
  PRODUCTION: boolean;
  PWA_ENABLED: boolean;
  VERSION: string;
  /** Name of the deployment, as error reports and analytics give it. */
  name: string;
  /** The presence database. Off while `apiKey` is empty. */
  firebase: FirebaseSettings;
  GOOGLE_ANALYTICS_UA: string;
  GOOGLE_ANALYTICS_GA4: string;
  muxDataKey: string;
  /**
   * Base URL of a host that serves `{playback id}.m3u8` in place of the video service. The service itself while empty.
   */
  videoStreamUrl: string;
  PELVARO_ONE_SIGNAL_KEY: string;
  /** The page that embeds the Zoom web client, and the only origin whose window messages are accepted. */
  ZOOM_EMBED_URL: string;
  USE_V2_CHAT: boolean;
  /** Where errors are reported. Off while empty. */
  errorReportingDsn: string;
  /** Host name of the platform's public web site. */
  pelvaroUrl: string;
  /** Host name of the platform's meeting service. */
  meetingUrl: string;
  /** The search page of the maps service that shows a company's address, given as `q`. */
  mapsSearchUrl: string;
  /** Hosts on which experimental mode can be switched on in a production build. */
  preProductionHosts: string[];
  /** Url name of a white-label build that is a container, besides "container" and "app". */
  whiteLabelContainer: string;
  /** Laid over the options of every realtime client. */
  realtimeClientOptions: RealtimeClientOptions;
  /** Base URL of each social network, with its trailing slash. */
  socialNetworkUrls: Record<
    'facebook' | 'instagram' | 'linkedin' | 'snapchat' | 'snapcodes' | 'twitter' | 'youtube',
    string
  >;
}

export interface FirebaseSettings {
  apiKey: string;
  projectId: string;
  databaseURL: string;
  /** Milliseconds between presence writes. */
  refreshInterval: number;
  /** A local server that speaks for both the database and its authentication. */
  emulator?: { host: string; port: number };
}

export interface RealtimeClientOptions {
  endpoint?: string;
  port?: number;
  tls?: boolean;
  disconnectedRetryTimeout?: number;
  disableConnectivityCheck?: boolean;
  wsConnectivityCheckUrl?: string;
}
