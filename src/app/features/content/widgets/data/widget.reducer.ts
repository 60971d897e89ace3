import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { widgetGrid } from './widget-grid';
import { WidgetActions, WidgetApiActions } from './widget.actions';
import type { WidgetColumn, WidgetRow } from './widget.model';

interface WidgetState {
  initialising: boolean;
  moduleId: number | null;
  rows: WidgetRow[];
  columns: WidgetColumn[];
}

const initialState: WidgetState = { initialising: true, moduleId: null, rows: [], columns: [] };

export const widgetFeature = createFeature({
  name: 'widget',
  reducer: createReducer(
    initialState,
    on(WidgetActions.enterPage, (_, { moduleId }) => ({ ...initialState, moduleId })),
    on(WidgetApiActions.fetchRowsAndColumnsSuccess, (state, { rows, columns }) => ({
      ...state,
      initialising: false,
      rows,
      columns,
    })),
    on(WidgetApiActions.fetchRowsAndColumnsFailure, (state) => ({ ...state, initialising: false })),
  ),
  extraSelectors: ({ selectModuleId, selectRows, selectColumns }) => ({
    selectGrid: createSelector(selectModuleId, selectRows, selectColumns, widgetGrid),
  }),
});
