import { Directive, ElementRef, inject } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { observeSize } from './observe-size';

@Directive({ selector: '[pvResizeObserver]' })
export class ResizeObserverDirective {
  readonly resized = outputFromObservable(observeSize(inject<ElementRef<Element>>(ElementRef).nativeElement));
}
