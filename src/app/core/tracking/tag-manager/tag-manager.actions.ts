import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { TrackingTag, TrackingTagType } from './tracking-tag.model';

export const TagManagerActions = createActionGroup({
  source: 'Tag Manager',
  events: {
    'Initialise Trackers': emptyProps(),
    'Remove Trackers': emptyProps(),
    'Remove Trackers Success': emptyProps(),
    'Fetch Tags Success': props<{ tags: TrackingTag[] }>(),
    'Fetch Tags Failure': props<{ error: unknown }>(),
    'Load Tracking Scripts': props<{ types: TrackingTagType[] }>(),
    'Load Tracking Scripts Success': emptyProps(),
    'Initialise Analytics Success': emptyProps(),
  },
});
