import { map, switchMap, timer, type MonoTypeOperatorFunction } from 'rxjs';

const SPREAD_MS = 2000;

/**
 * Passes the latest value on at a random moment within two seconds: a hall's phones wake together, and should not all
 * ask in the same moment.
 */
export function spreadOut<Value>(): MonoTypeOperatorFunction<Value> {
  return switchMap((value) => timer(Math.random() * SPREAD_MS).pipe(map(() => value)));
}
