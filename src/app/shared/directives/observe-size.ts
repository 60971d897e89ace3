import { Observable, type Subscriber } from 'rxjs';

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
