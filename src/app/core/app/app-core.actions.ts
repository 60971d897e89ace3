import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { AppSettings } from './app-settings.model';

export const AppCoreActions = createActionGroup({
  source: 'App Core',
  events: {
    'Initialise Platform': emptyProps(),
    'Initialise App': props<{ appName: string }>(),
    'Initialise App Success': emptyProps(),
    'Initialise App Failure': props<{ error: unknown }>(),
    /** The event has failed to open, and the user has left the page that reports the failure. */
    'Abandon Start': emptyProps(),
    'Set App Name': props<{ appName: string }>(),
    /**
     * Set `byTap` if the user caused this by a tap. Omit it if the app opens the home page because of a 403 response.
     */
    'Navigate Home': (props: { byTap?: boolean } = {}) => props,
    'Initialise Push Notifications Success': props<{ osUserId: string | null }>(),
    'Initialise App Language Success': emptyProps(),
    'Initialise Analytics Success': emptyProps(),
    'Initialise Branding': emptyProps(),
    'Initialise Status Bar Success': emptyProps(),
  },
});

export const AppCoreApiActions = createActionGroup({
  source: 'App Core Api',
  events: {
    'Load App Settings Success': props<{ appSettings: AppSettings }>(),
    'Load App Settings Failure': props<{ error: unknown }>(),
  },
});
