import type { AppSettings, AppTheme } from '@core/app/app-settings.model';
import { MODULE_IDS } from './module-ids';

/** The title of a seeded event, and its differences from `demo`. */
export interface Blueprint {
  title: string;
  purpose: string;
  /** By default, all modules. The first module is the home page. */
  modules?: (keyof typeof MODULE_IDS)[];
  settings?: Partial<Omit<AppSettings, 'theme'>>;
  theme?: Partial<AppTheme>;
}

const SMALL: Blueprint['modules'] = ['home', 'agenda', 'attendees', 'documents'];

const tinted = (primary: string, sidebar: string): Partial<AppTheme> => ({
  primary_color: primary,
  link_color: primary,
  sidebar_background_color: sidebar,
});

export const BLUEPRINTS: Record<string, Blueprint> = {
  demo: { title: 'Horizon Cities Summit', purpose: 'public, with every kind of module' },
  private: {
    title: 'Mayors’ Round Table',
    purpose: 'login required; registration with e-mail verification',
    modules: SMALL,
    settings: { privacy: 'private', email_validation: true },
    theme: tinted('#0f6b5c', '#0b2f2a'),
  },
  passcode: {
    title: 'Harbour Design Week',
    purpose: 'passcode required',
    modules: SMALL,
    settings: { toggle_passcode: true },
    theme: tinted('#a8381b', '#35160e'),
  },
  mfa: {
    title: 'Grid Security Forum',
    purpose: 'login with an authenticator code',
    modules: SMALL,
    settings: { privacy: 'secure', mfa_security: 'authenticator' },
    theme: tinted('#1d4f91', '#101f36'),
  },
  'mfa-email': {
    title: 'Infrastructure Investor Day',
    purpose: 'login with an e-mailed code',
    modules: SMALL,
    settings: { privacy: 'secure', mfa_security: 'email' },
    theme: tinted('#6b3fa0', '#241638'),
  },
  sso: {
    title: 'Northwater Staff Conference',
    purpose: 'single sign-on',
    modules: SMALL,
    settings: { privacy: 'private' },
    theme: tinted('#0b6587', '#0a2a38'),
  },
  tabs: {
    title: 'Open Streets Festival',
    purpose: 'a tab bar on narrow screens',
    modules: ['home', 'agenda', 'attendees', 'maps', 'feed', 'documents', 'info'],
    settings: {
      menu_settings: {
        menu_style: 'tabs',
        tab_menu_items: [MODULE_IDS.home, MODULE_IDS.agenda, MODULE_IDS.attendees, MODULE_IDS.maps],
        show_tab_bar_labels: true,
        default_sidebar_collapsed: false,
      },
    },
    theme: tinted('#b0215f', '#38101f'),
  },
  portal: { title: 'Horizon Events', purpose: 'a portal of further events', modules: ['portal', 'home'] },
  rtl: {
    title: 'قمة مدن المستقبل',
    purpose: 'Arabic, right to left',
    settings: { language: 'ar', languages: [{ language_code: 'ar', title: 'العربية' }] },
    theme: tinted('#0a6847', '#0c2b20'),
  },
  large: { title: 'World Urban Congress', purpose: 'thousands of records, for the benchmark' },
};
