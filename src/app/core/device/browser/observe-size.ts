import { filter, Observable, take, type Subscriber } from 'rxjs';

const listeners = new WeakMap<Element, Set<Subscriber<ResizeObserverEntry>>>();

const observer = new ResizeObserver((entries) => {
  for (const entry of entries) listeners.get(entry.target)?.forEach((listener) => listener.next(entry));
});

/** The element's size once it is laid out and after each change, from one observer for the whole app. */
export function observeSize(element: Element): Observable<ResizeObserverEntry> {
  return new Observable((subscriber) => {
    const own = (listeners.get(element) ?? new Set()).add(subscriber);
    listeners.set(element, own);
    observer.observe(element);
    return () => {
      own.delete(subscriber);
      if (own.size === 0) observer.unobserve(element);
    };
  });
}

/** Emits once it has a place on the screen. The first page of a visit may be drawn before the frame has room for it. */
export function onceLaidOut(element: Element): Observable<ResizeObserverEntry> {
  return observeSize(element).pipe(
    filter(({ contentRect }) => contentRect.height > 0),
    take(1),
  );
}
