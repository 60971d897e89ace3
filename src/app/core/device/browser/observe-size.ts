import { filter, Observable, take, type Subscriber } from 'rxjs';

const listeners = new WeakMap<Element, Set<Subscriber<ResizeObserverEntry>>>();

const observer = new ResizeObserver((entries) => {
  for (const entry of entries) listeners.get(entry.target)?.forEach((listener) => listener.next(entry));
});

/** Emits the element's size after layout and after each change. The whole app shares one `ResizeObserver`. */
export function observeSize(element: Element): Observable<ResizeObserverEntry> {
  return new Observable((subscriber) => {
    const subscribers = (listeners.get(element) ?? new Set()).add(subscriber);
    listeners.set(element, subscribers);
    observer.observe(element);
    return () => {
      subscribers.delete(subscriber);
      if (subscribers.size === 0) observer.unobserve(element);
    };
  });
}

/** Emits when the element has a height. The first page of a visit may be rendered before the layout has room for it. */
export function onceLaidOut(element: Element): Observable<ResizeObserverEntry> {
  return observeSize(element).pipe(
    filter(({ contentRect }) => contentRect.height > 0),
    take(1),
  );
}
