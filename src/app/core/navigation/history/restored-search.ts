import { SearchControl } from '@core/data/search/search-control';
import { keepPageState } from './page-state.service';

/**
 * Creates a search field whose text is restored when the user comes back with the Back or Forward button. If a page has
 * two search fields, each needs its own name.
 */
export function injectSearchControl(name = 'search'): SearchControl {
  const control = new SearchControl();
  const readRestoredText = keepPageState(name, () => control.value);
  control.setValue(readRestoredText() ?? '');
  return control;
}
