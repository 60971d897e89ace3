import { audit, filter, fromEvent, merge, timer, type MonoTypeOperatorFunction } from 'rxjs';
import { untilTurn, WAITS } from './waits';

/**
 * Passes the latest value on when it is this phone's turn, so that a hall's phones do not all ask at once. Whoever taps
 * or comes back to the app waits no longer: a tap may be about to open what is out of date.
 */
export function spreadOut<Value>(withinMs: number = WAITS.everybody): MonoTypeOperatorFunction<Value> {
  return audit(() =>
    merge(
      timer(untilTurn(withinMs)),
      fromEvent(document, 'click', { capture: true }),
      fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden)),
    ),
  );
}
