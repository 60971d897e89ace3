import type { AppModel, MenuStyleEnum, WireValue } from '@core/api/models/api-models';

/** An event's settings. The API calls an event an app. */
export interface AppSettings {
  url_name: string;
  name: string;
  start: string;
  end: string;
  /** Sent as `Accept-Language` until the user has selected a language. */
  language: string;
  /** If empty, the event is available only in English. */
  languages: AppLanguage[];
  homepage?: { id: number } | null;
  privacy: WireValue<typeof AppModel.PrivacyEnum>;
  toggle_passcode: boolean;
  email_validation: boolean;
  mfa_security?: WireValue<typeof AppModel.MfaSecurityEnum> | null;
  can_chat: boolean;
  enable_delegate_video_calls: boolean;
  mbookings_enabled: boolean;
  badges_enabled: boolean;
  business_cards_enabled: boolean;
  /** Push-notification app id. */
  os_app: string | null;
  custom_domains: string | null;
  show_powered_by_logo: boolean;
  login_page_link: string | null;
  login_page_link_enabled: boolean;
  tavrix_enabled: boolean;
  enable_activity_feed_video: boolean;
  /** Null means the app's built-in colours. */
  theme: AppTheme | null;
  menu_settings?: MenuSettings | null;
}

export interface AppLanguage {
  language_code: string;
  title: string;
}

export interface AppTheme {
  primary_color: string;
  text_on_primary_color: string;
  accent_color: string;
  text_on_accent_color: string;
  sidebar_background_color: string | null;
  sidebar_text_color: string | null;
  success_color: string;
  info_color: string;
  warn_color: string;
  text_on_warn_color: string;
  background_color: string;
  default_text_color: string;
  link_color: string;
  list_item_background_color: string;
  app_css: string | null;
  icon_image: string | null;
  banner_image: string | null;
  background_image: string | null;
}

export interface MenuSettings {
  menu_style: WireValue<typeof MenuStyleEnum>;
  /** Module ids, in tab order. */
  tab_menu_items: number[];
  show_tab_bar_labels: boolean;
  default_sidebar_collapsed: boolean;
}
