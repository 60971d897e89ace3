import type { AppSettings, AppTheme } from '@core/app/app-settings.model';
import { eventState } from './event';
import { modulesOf } from './modules';
import { pictures } from './pictures';

export const settingsOf = eventState((event): AppSettings & { theme: AppTheme } => {
  const { title, settings, theme } = event.blueprint;
  const primary = theme?.primary_color ?? '#4338ca';
  const home = modulesOf(event)[0];
  const daysAround = event.isLarge ? 2 : 1;
  return {
    url_name: event.name,
    name: title,
    start: event.at(-daysAround, '08:00'),
    end: event.at(daysAround, '22:00'),
    language: 'en',
    languages: [
      { language_code: 'en', title: 'English' },
      { language_code: 'fr', title: 'Français' },
      { language_code: 'de', title: 'Deutsch' },
      { language_code: 'es', title: 'Español' },
      { language_code: 'ja', title: '日本語' },
      { language_code: 'ar', title: 'العربية' },
    ],
    homepage: home && { id: home.id },
    privacy: 'public',
    toggle_passcode: false,
    email_validation: false,
    mfa_security: 'hide',
    can_chat: true,
    enable_delegate_video_calls: true,
    mbookings_enabled: true,
    badges_enabled: true,
    business_cards_enabled: true,
    os_app: '',
    custom_domains: '',
    show_powered_by_logo: true,
    login_page_link: '',
    login_page_link_enabled: false,
    tavrix_enabled: true,
    enable_activity_feed_video: true,
    menu_settings: {
      menu_style: 'sidebar',
      tab_menu_items: [],
      show_tab_bar_labels: true,
      default_sidebar_collapsed: false,
    },
    ...structuredClone(settings),
    theme: {
      primary_color: primary,
      text_on_primary_color: '#ffffff',
      accent_color: '#0e7490',
      text_on_accent_color: '#ffffff',
      sidebar_background_color: '#191740',
      sidebar_text_color: '#ffffff',
      success_color: '#15733a',
      info_color: '#0b66b0',
      warn_color: '#c22727',
      text_on_warn_color: '#ffffff',
      background_color: '#f4f5f9',
      default_text_color: '#1a1c2b',
      link_color: primary,
      list_item_background_color: '#ffffff',
      app_css: '',
      icon_image: pictures(event).eventIcon(primary),
      banner_image: pictures(event).eventBanner(title, primary),
      background_image: '',
      ...theme,
    },
  };
});
