/** All settings of a deployment. `assets/data/appConfig.json` can override those that are read after it has loaded. */
export interface Environment {
  /** Base URL of the REST interface, with its trailing slash. */
  API_URL: string;
  /** Public base URL of the web app, with its trailing slash. */
  SITE_URL: string;
  /** Base URL of the media host, which can scale images to the size given in their URLs. */
  PV_MEDIA_URL: string;
  PRODUCTION: boolean;
  PWA_ENABLED: boolean;
  VERSION: string;
  /** The deployment's name in error reports and analytics. */
  name: string;
  /** The Firebase database that stores who is online. Not used if `apiKey` is empty. */
  firebase: FirebaseSettings;
  GOOGLE_ANALYTICS_UA: string;
  GOOGLE_ANALYTICS_GA4: string;
  muxDataKey: string;
  /**
   * Base URL of a host that serves `{playback id}.m3u8` instead of the video service. If empty, the service is used.
   */
  videoStreamUrl: string;
  PELVARO_ONE_SIGNAL_KEY: string;
  /**
   * URL of the page that embeds the Zoom web client. It must not have a path, because the app accepts only window
   * messages whose origin is this URL.
   */
  ZOOM_EMBED_URL: string;
  USE_V2_CHAT: boolean;
  /** The Sentry DSN to which the app reports errors. If empty, the app reports none. */
  errorReportingDsn: string;
  /** Host name of the platform's public web site. */
  pelvaroUrl: string;
  /** Host name of the platform's meeting service. */
  meetingUrl: string;
  /** URL of the page that shows a company's address on a map. The app adds the address as the query parameter `q`. */
  mapsSearchUrl: string;
  /** Hosts on which experimental mode can be switched on in a production build. */
  preProductionHosts: string[];
  /** If this is the last part of a native app's id, the app asks for an event code, as for "container" and "app". */
  whiteLabelContainer: string;
  /** These options override the app's own options for the Ably client. */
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
  /** A local server that emulates both the database and its authentication. */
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
