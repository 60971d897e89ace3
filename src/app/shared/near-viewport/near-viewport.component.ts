import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  contentChild,
  DestroyRef,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  TemplateRef,
  viewChild,
} from '@angular/core';

/**
 * A stretch of a long list that is drawn only while it is on or near the screen, and otherwise keeps its room.
 * It is drawn well before it shows, so the tab key always finds the next row. Rows must keep no state of their own.
 */
@Component({
  selector: 'pv-near-viewport',
  imports: [NgTemplateOutlet],
  template: `
    <div #reach class="reach"></div>
    @if (drawn()) {
      <ng-container [ngTemplateOutlet]="content()" />
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
    }

    // An observer's own margin does not pass through the scrolling box that the list is in; a larger target does.
    // The list should have "overflow-y: clip", or this adds room to scroll into.
    .reach {
      position: absolute;
      inset: -480px 0;
      visibility: hidden;
    }
  `,
  host: { '[style.block-size.px]': 'drawn() ? null : height()' },
})
export class NearViewportComponent {
  /** In pixels; it holds until the content has been drawn once. */
  readonly estimatedHeight = input.required<number>();
  /** For the stretch that will be seen first: it is drawn without waiting a frame for the observer. */
  readonly eager = input(false);

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly reach = viewChild.required<ElementRef<HTMLElement>>('reach');
  private readonly near = signal(false);
  protected readonly content = contentChild.required(TemplateRef);
  protected readonly height = linkedSignal(this.estimatedHeight);
  protected readonly drawn = computed(() => this.eager() || this.near());

  constructor() {
    const observer = new IntersectionObserver((entries) => this.follow(entries.at(-1)?.isIntersecting ?? false));
    afterNextRender(() => observer.observe(this.reach().nativeElement));
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }

  private follow(isNear: boolean): void {
    if (!isNear && this.near()) {
      if (this.host.matches(':focus-within')) return;
      this.height.set(this.host.getBoundingClientRect().height);
    }
    this.near.set(isNear);
  }
}
