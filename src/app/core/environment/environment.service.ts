import { Service } from '@angular/core';
import { environment } from '@environments/environment';

/** Reads the environment at the moment of the call, so that it follows the deployed configuration. */
@Service()
export class EnvironmentService {
  get API_URL() {
    return environment.API_URL;
  }

  get SITE_URL() {
    return environment.SITE_URL;
  }

  get PV_MEDIA_URL() {
    return environment.PV_MEDIA_URL;
  }

  get PRODUCTION() {
    return environment.PRODUCTION;
  }

  get GOOGLE_ANALYTICS_GA4() {
    return environment.GOOGLE_ANALYTICS_GA4;
  }

  get GOOGLE_ANALYTICS_UA() {
    return environment.GOOGLE_ANALYTICS_UA;
  }

  get VERSION() {
    return environment.VERSION;
  }

  get name() {
    return environment.name;
  }

  get firebase() {
    return environment.firebase;
  }

  get muxDataKey() {
    return environment.muxDataKey;
  }

  get PELVARO_ONE_SIGNAL_KEY() {
    return environment.PELVARO_ONE_SIGNAL_KEY;
  }

  get ZOOM_EMBED_URL() {
    return environment.ZOOM_EMBED_URL;
  }

  get useV2Chat() {
    return environment.USE_V2_CHAT;
  }

  get pelvaroUrl() {
    return environment.pelvaroUrl;
  }

  get meetingUrl() {
    return environment.meetingUrl;
  }

  get preProductionHosts() {
    return environment.preProductionHosts;
  }

  get realtimeClientOptions() {
    return environment.realtimeClientOptions;
  }
}
