import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { IframeModuleSettings } from './iframe.model';

export const IframeActions = createActionGroup({
  source: 'Iframe',
  events: { 'Enter Page': props<{ moduleId: number }>(), 'Leave Page': emptyProps() },
});

export const IframeApiActions = createActionGroup({
  source: 'Iframe Api',
  events: {
    'Get Iframe Modules Success': props<{ modules: IframeModuleSettings[] }>(),
    'Get Iframe Modules Failure': props<{ error: unknown }>(),
  },
});
