import { isDevMode } from '@angular/core';
import { buildSettings } from './build-settings';
import type { Environment } from './environment.model';
import { version } from './version';

/** One record for the whole app. The configuration loader merges the deployed file into it, once, at start. */
export const environment: Environment = {
  API_URL: 'https://api.pelvaro.example/',
  SITE_URL: 'https://app.pelvaro.example/',
  PV_MEDIA_URL: '',
  PRODUCTION: !isDevMode(),
  // A native shell has this global. Its new versions come from the store, and a service worker would go on with the old
  // one.
  PWA_ENABLED: !isDevMode() && !('Capacitor' in window),
  VERSION: version.version,
  name: isDevMode() ? 'development' : 'production',
  firebase: { apiKey: '', projectId: '', databaseURL: '', refreshInterval: 60_000 },
  GOOGLE_ANALYTICS_UA: '',
  GOOGLE_ANALYTICS_GA4: '',
  muxDataKey: '',
  videoStreamUrl: '',
  PELVARO_ONE_SIGNAL_KEY: '',
  ZOOM_EMBED_URL: '',
  USE_V2_CHAT: true,
  errorReportingDsn: '',
  pelvaroUrl: 'pelvaro.example',
  meetingUrl: 'meet.pelvaro.example',
  mapsSearchUrl: 'https://www.google.com/maps',
  preProductionHosts: [],
  whiteLabelContainer: '',
  realtimeClientOptions: {},
  socialNetworkUrls: {
    facebook: 'https://www.facebook.com/',
    instagram: 'https://www.instagram.com/',
    linkedin: 'https://www.linkedin.com/',
    snapchat: 'https://www.snapchat.com/',
    snapcodes: 'https://app.snapchat.com/',
    twitter: 'https://twitter.com/',
    youtube: 'https://www.youtube.com/',
  },
  ...buildSettings,
};

/** Copied before the deployed file is merged in, which may not redirect the connection. */
export const presenceDatabase = structuredClone(environment.firebase);
