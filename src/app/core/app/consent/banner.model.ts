/** The message that an event shows under every page. */
export interface GlobalBanner {
  /** HTML. */
  content: string;
  dismissable: boolean;
}

export interface GlobalBannerConfig extends Partial<GlobalBanner> {
  enabled: boolean;
  hasDismissed: boolean;
}

/** The cookie consent for one event, as stored on the device. */
export interface CookiePreferences {
  allow_functional: boolean;
  allow_performance: boolean;
  allow_analytics: boolean;
  allow_advertising: boolean;
  /** Whether the user has answered the cookie banner. */
  cookies_dismissed: boolean;
}

export interface CookieConfig extends Partial<CookiePreferences> {
  initialising: boolean;
  showCustomisation?: boolean;
}
