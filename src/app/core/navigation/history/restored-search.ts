import { SearchControl } from '@core/data/search/search-control';
import { keepPageState } from './page-state.service';

/** A search field whose text comes back with Back and Forward. On a page with two of them, each needs a name. */
export function restoredSearch(name = 'search'): SearchControl {
  const control = new SearchControl();
  const left = keepPageState(name, () => control.value);
  control.setValue(left() ?? '');
  return control;
}
