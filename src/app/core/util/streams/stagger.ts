import { audit, fromEvent, merge, timer, type MonoTypeOperatorFunction } from 'rxjs';
import { becomesVisible$ } from './becomes-visible';
import { staggeredDelay, DELAYS } from './delays';

/**
 * Passes the latest value on when it is this phone's turn, so that a hall's phones do not all ask at once. Whoever taps
 * or comes back to the app waits no longer: a tap may be about to open what is out of date.
 */
export function stagger<Value>(withinMs: number = DELAYS.page): MonoTypeOperatorFunction<Value> {
  return audit(() =>
    merge(timer(staggeredDelay(withinMs)), fromEvent(document, 'click', { capture: true }), becomesVisible$),
  );
}
