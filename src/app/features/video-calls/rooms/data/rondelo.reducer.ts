import { loadFailed } from '@core/data/loading/list-state';
import type { LoadStatus } from '@core/data/loading/load-status';
import { createFeature, createReducer, on } from '@ngrx/store';
import { RondeloActions } from './rondelo.actions';
import type { RondeloRoom } from './rondelo.model';

interface RondeloState {
  status: LoadStatus;
  list: RondeloRoom[];
}

const initialState: RondeloState = { status: 'loading', list: [] };

export const rondeloFeature = createFeature({
  name: 'rondelo',
  reducer: createReducer(
    initialState,
    on(RondeloActions.getRooms, RondeloActions.leavePage, () => initialState),
    on(RondeloActions.getRoomsSuccess, (_, { rooms }): RondeloState => ({ status: 'loaded', list: rooms })),
    on(RondeloActions.getRoomsFailure, loadFailed),
  ),
});
