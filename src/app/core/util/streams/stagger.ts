import { audit, fromEvent, merge, timer, type MonoTypeOperatorFunction } from 'rxjs';
import { becomesVisible$ } from './becomes-visible';
import { staggeredDelay, DELAYS } from './delays';

/**
 * Emits the latest value in this client's next time slot (`staggeredDelay`), so that not all clients send a request
 * simultaneously. Emits immediately when the user taps or returns to the app, because a tap may open outdated data.
 */
export function stagger<Value>(withinMs: number = DELAYS.page): MonoTypeOperatorFunction<Value> {
  return audit(() =>
    merge(timer(staggeredDelay(withinMs)), fromEvent(document, 'click', { capture: true }), becomesVisible$),
  );
}
