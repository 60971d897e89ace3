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

/** One event's consent, as the device keeps it. */
export interface CookiePreferences {
  allow_functional: boolean;
  allow_performance: boolean;
  allow_analytics: boolean;
  allow_advertising: boolean;
  /** The user has answered. */
  cookies_dismissed: boolean;
}

export interface CookieConfig extends Partial<CookiePreferences> {
  initialising: boolean;
  showCustomisation?: boolean;
}
