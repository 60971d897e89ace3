import { keepPlace } from '../navigation-history/place.service';
import { SearchControl } from './search-control';

/** A search field whose text comes back with Back and Forward. On a page with two of them, each needs a name. */
export function searchThatReturns(name = 'search'): SearchControl {
  const control = new SearchControl();
  const left = keepPlace(name, () => control.value);
  control.setValue(left() ?? '');
  return control;
}
