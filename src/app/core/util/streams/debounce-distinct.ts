import { debounceTime, distinctUntilChanged, pipe, type MonoTypeOperatorFunction } from 'rxjs';
import { isDeepEqual } from '../collections/is-deep-equal';

/** Emits the last value of a burst, unless it equals the previously emitted value. */
export function debounceDistinct<T>(delay = 100): MonoTypeOperatorFunction<T> {
  return pipe(debounceTime<T>(delay), distinctUntilChanged<T>(isDeepEqual));
}
