import { orderItems } from '@core/api/models/order-items';
import {
  initialListState,
  listLoaded,
  listSearched,
  loadFailed,
  refreshStarted,
  type ListState,
} from '@core/data/loading/list-state';
import type { LoadStatus } from '@core/data/loading/load-status';
import { filterItemsByTerm } from '@core/util/collections/filter-items';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { MapApiActions, MapDetailActions, MapListActions } from './map.actions';
import type { MapModuleSettings, MapRecord, Size } from './map.model';

interface MapListState extends ListState<MapRecord> {
  moduleId?: number;
  settings?: MapModuleSettings;
}

interface MapDetailState {
  status: LoadStatus;
  /** The id of the only visible pin. `undefined`: all pins are visible. */
  pindrop?: number;
  map?: MapRecord;
  mapSize?: Size;
}

interface MapState {
  list: MapListState;
  detail: MapDetailState;
}

const initialState: MapState = { list: initialListState(), detail: { status: 'loading' } };

export const mapFeature = createFeature({
  name: 'map',
  reducer: createReducer(
    initialState,
    on(MapListActions.enterList, (_, { moduleId }) => ({ ...initialState, list: { ...initialState.list, moduleId } })),
    on(MapListActions.submitSearch, (state, action) => ({ ...state, list: listSearched(state.list, action) })),
    on(MapListActions.refreshPageData, (state) => ({ ...state, list: refreshStarted(state.list) })),
    on(MapApiActions.getMapsSuccess, (state, { maps, modules }) => ({
      ...state,
      list: {
        ...listLoaded(state.list, maps),
        settings: modules.find(({ module }) => module === state.list.moduleId),
      },
    })),
    on(MapApiActions.getMapsFailure, ({ list, detail }) => ({
      list: loadFailed(list),
      detail: loadFailed(detail),
    })),
    on(MapDetailActions.enterDetail, (state, { pindrop }) => ({
      ...state,
      detail: { ...initialState.detail, pindrop },
    })),
    on(MapDetailActions.loadGmap, (state, { map }): MapState => ({ ...state, detail: { status: 'loaded', map } })),
    on(MapDetailActions.loadImageMap, (state, { map, mapSize }): MapState => ({
      ...state,
      detail: { ...state.detail, status: 'loaded', map, mapSize },
    })),
    on(MapDetailActions.seeAll, (state) => ({ ...state, detail: { ...state.detail, pindrop: undefined } })),
  ),
  extraSelectors: ({ selectList, selectDetail }) => ({
    selectListView: createSelector(selectList, ({ status, rows, searchTerm, settings }) => {
      const moduleMaps = rows.filter(({ module }) => module === settings?.module);
      const matches = filterItemsByTerm(moduleMaps, searchTerm, ['location_name']);
      return { status, maps: orderItems(matches, settings?.map_ordering, settings?.maps) };
    }),
    selectDetailView: createSelector(selectDetail, ({ status, map, mapSize, pindrop }) => {
      const allPins = map?.pindrops ?? [];
      const selected = pindrop === undefined ? allPins : allPins.filter(({ id }) => id === pindrop);
      const pindrops = selected.filter(({ is_active }) => is_active);
      return { status, map, mapSize, pindrops, focused: selected.length !== allPins.length };
    }),
    selectTitle: createSelector(selectDetail, ({ map }) => map?.location_name),
  }),
});
