import { filter, fromEvent } from 'rxjs';

/** Emits when the user returns to the page: from another tab or app, or by unlocking the phone. */
export const becomesVisible$ = fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden));
