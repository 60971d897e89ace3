import { SearchControl } from '@core/data/search/search-control';
import { keepPageState } from './page-state.service';

/** Creates a search field whose text is restored after Back and Forward. If a page has two, each needs a name. */
export function restoredSearch(name = 'search'): SearchControl {
  const control = new SearchControl();
  const left = keepPageState(name, () => control.value);
  control.setValue(left() ?? '');
  return control;
}
