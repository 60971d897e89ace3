import type { PortalApp, PortalModuleSettings } from '@core/app/portal/portal.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';

export const PortalListPageActions = createActionGroup({
  source: 'Portal List Page',
  events: {
    'Enter Page': props<{ moduleId: number }>(),
    'Leave Page': emptyProps(),
    'Refresh Page Data': props<{ moduleId: number }>(),
    'Submit Search': props<{ searchTerm: string }>(),
    'Go To Portal App': props<{ portalApp: PortalApp }>(),
    'Preauth Nav To Portal App': props<{ portalApp: PortalApp }>(),
    'Preauth Nav To Portal App Failure': props<{ error: unknown; portal: PortalApp }>(),
    'Open Filter': props<{ filterName: string }>(),
    'Update Filter': props<{ filterName: string }>(),
    'Close Filter': emptyProps(),
    'Go To Portal State': props<{ appUrl: string }>(),
  },
});

export const PortalInfoPageActions = createActionGroup({
  source: 'Portal Info Page',
  events: {
    'Enter Page': props<{ moduleId: number; appId: number }>(),
    'Leave Page': emptyProps(),
    'Go To Portal App': props<{ portalApp: PortalApp }>(),
    Register: props<{ url: string }>(),
  },
});

export const PortalApiActions = createActionGroup({
  source: 'Portal Api',
  events: {
    'Get Portal List Page Data Success': props<{ portalApps: PortalApp[]; portalModule: PortalModuleSettings }>(),
    'Get Portal List Page Data Failure': props<{ error: unknown }>(),
    'Get Portal Info Page Data Success': props<{ portalApp: PortalApp }>(),
    'Get Portal Info Page Data Failure': props<{ error: unknown }>(),
  },
});
