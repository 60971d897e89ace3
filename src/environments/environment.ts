import { isDevMode } from '@angular/core';
import { buildSettings } from './build-settings';
import type { Environment } from './environment.model';
import { version } from './version';

/** The settings of the whole app. `AppConfigService` merges the deployment's configuration file into this object. */
export const environment: Environment = {
  API_URL: 'https://api.pelvaro.example/',
  SITE_URL: 'https://app.pelvaro.example/',
  PV_MEDIA_URL: '',
  PRODUCTION: !isDevMode(),
  // Disabled in native apps, which have `Capacitor`. Their new versions come from the store, but a service worker would
  // continue to serve the old one.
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

/** A copy of the built-in settings, because the configuration file must not redirect the app to another database. */
export const presenceDatabase = structuredClone(environment.firebase);
