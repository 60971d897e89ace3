import { map, switchMap, timer, type MonoTypeOperatorFunction } from 'rxjs';

/** Values that come together, such as one for each channel, pass as one. */
const TOGETHER_MS = 300;
const SPREAD_MS = 1700;

/**
 * Passes the latest value on at a random moment within two seconds, unless told otherwise: a hall's phones wake
 * together, and should not all ask in the same moment.
 */
export function spreadOut<Value>(spreadMs = SPREAD_MS): MonoTypeOperatorFunction<Value> {
  return switchMap((value) => timer(TOGETHER_MS + Math.random() * spreadMs).pipe(map(() => value)));
}
