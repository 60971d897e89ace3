import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { AppModuleRecord } from '../modules/module.model';
import type { RightSidebarItem } from './navigation.model';

/** The actions of the menus. For navigation between pages, see `NavigationActions`, which have the same `source`. */
export const NavigationUiActions = createActionGroup({
  source: 'Navigation',
  events: {
    Created: emptyProps(),
    'Access Changed': props<{ hasAccess: boolean }>(),
    'App Image Clicked': emptyProps(),
    'Portal Return Click': emptyProps(),
    'Open Terms and Conditions': emptyProps(),
    'Toggle Left Sidebar Collapsed': emptyProps(),
    'Load Language': props<{ languageCode: string }>(),
    'Set Right Sidebar Items': props<{ rightSidebarItems: RightSidebarItem[] }>(),
    'Set Left Sidebar Collapsed': props<{ collapsed: boolean }>(),
    Destroyed: emptyProps(),
  },
});

export const NavigationApiActions = createActionGroup({
  source: 'Navigation Api',
  events: {
    'Get Modules Success': props<{ modules: AppModuleRecord[] }>(),
    'Get Modules Failure': props<{ error: unknown }>(),
  },
});
