import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { WidgetColumn, WidgetRow } from './widget.model';

export const WidgetActions = createActionGroup({
  source: 'Widget',
  events: {
    'Enter Page': props<{ moduleId: number }>(),
    'Leave Page': emptyProps(),
    'Widget Click': props<{ widget: WidgetColumn }>(),
  },
});

export const WidgetApiActions = createActionGroup({
  source: 'Widget Api',
  events: {
    'Fetch Rows And Columns Success': props<{ rows: WidgetRow[]; columns: WidgetColumn[] }>(),
    'Fetch Rows And Columns Failure': props<{ error: unknown }>(),
  },
});
