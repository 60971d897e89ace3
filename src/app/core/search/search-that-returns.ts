import { keepPlace } from '../navigation-history/place.service';
import { SearchControl } from './search-control';

/** A search field whose text comes back with Back and Forward. A page with two names them. */
export function searchThatReturns(name = 'search'): SearchControl {
  const control = new SearchControl();
  const left = keepPlace(name, () => control.value);
  control.setValue(left() ?? '', { emitEvent: false });
  return control;
}
