import { Directive, ElementRef, inject } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { filter, map, Observable, startWith, switchMap, take, takeWhile, timer } from 'rxjs';

export type VisibilityState = 'Visible' | 'Pending' | 'NotVisible';

/**
 * Emits "Pending" when the host enters the viewport, and "Visible" if the host is still there a moment later. Then
 * completes.
 */
@Directive({ selector: '[pvIntersectionObserver]' })
export class IntersectionObserverDirective {
  private readonly intersects$ = observeIntersection(inject<ElementRef<Element>>(ElementRef).nativeElement);

  readonly visibilityChange = outputFromObservable(
    this.intersects$.pipe(
      filter(Boolean),
      switchMap(() =>
        timer(0).pipe(
          switchMap(() => this.intersects$.pipe(take(1))),
          map((visible): VisibilityState => (visible ? 'Visible' : 'NotVisible')),
          startWith<VisibilityState>('Pending'),
        ),
      ),
      takeWhile((state) => state !== 'Visible', true),
    ),
  );
}

function observeIntersection(element: Element): Observable<boolean> {
  return new Observable((subscriber) => {
    const observer = new IntersectionObserver((entries) => {
      for (const entry of entries) subscriber.next(entry.isIntersecting || entry.intersectionRatio > 0);
    });
    observer.observe(element);
    return () => observer.disconnect();
  });
}
