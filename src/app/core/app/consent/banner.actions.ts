import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { CookiePreferences, GlobalBanner } from './banner.model';

export const BannerActions = createActionGroup({
  source: 'Banner',
  events: {
    'Reset Global Banner': emptyProps(),
    'Fetch Global Banner Config': emptyProps(),
    'Fetch Global Banner Config Success': props<{ config: GlobalBanner }>(),
    'Fetch Global Banner Config Failure': props<{ error: unknown }>(),
    'Set Has Dismissed': props<{ hasDismissed: boolean }>(),
    'Dismiss Global Banner': emptyProps(),
    'Fetch Cookies Configuration': emptyProps(),
    'Fetch Cookies Configuration Success': props<{ cookies: Partial<CookiePreferences> | undefined }>(),
    'Accept All Cookies': emptyProps(),
    'Accept All Cookies Success': props<{ cookies: CookiePreferences }>(),
    'Save Selected Cookies': props<{ cookies: CookiePreferences }>(),
    'Save Selected Cookies Success': props<{ cookies: CookiePreferences }>(),
    'Cookies Dismissed': emptyProps(),
    'Send Cookies Configuration': props<{ allowAnalytics: boolean }>(),
    'Send Cookies Configuration Success': emptyProps(),
    'Show Cookies Customisation': props<{ show: boolean }>(),
  },
});
