import { filter, type OperatorFunction } from 'rxjs';

export function filterNotNull<T>(): OperatorFunction<T, NonNullable<T>> {
  return filter((value): value is NonNullable<T> => value != null);
}
