import { afterRenderEffect, Component, input, linkedSignal, signal, viewChild, type ElementRef } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import Swiper from 'swiper';
import { Zoom } from 'swiper/modules';
import { clampZoom, MAXIMUM_ZOOM, MINIMUM_ZOOM } from '../zoom';

/** Shows the image as a carousel's only slide, because the carousel supports pinch, double tap and panning. */
@Component({
  selector: 'pv-abstracts-image-viewer',
  imports: [TranslatePipe],
  templateUrl: './abstracts-image-viewer.component.html',
  styleUrl: './abstracts-image-viewer.component.scss',
})
export class AbstractsImageViewerComponent {
  private readonly container = viewChild<ElementRef<HTMLElement>>('carousel');
  private carousel?: Swiper;

  readonly image = input.required<string>();
  readonly alt = input.required<string>();

  protected readonly minimumZoom = MINIMUM_ZOOM;
  protected readonly maximumZoom = MAXIMUM_ZOOM;
  protected readonly zoom = signal(MINIMUM_ZOOM);
  protected readonly isBroken = linkedSignal(() => !this.image());

  constructor() {
    afterRenderEffect((onCleanup) => {
      const container = this.container()?.nativeElement;
      if (!container) return;
      const carousel = new Swiper(container, {
        modules: [Zoom],
        zoom: { maxRatio: MAXIMUM_ZOOM },
        on: { zoomChange: (_, scale) => this.zoom.set(scale) },
      });
      this.carousel = carousel;
      onCleanup(() => carousel.destroy());
    });
  }

  protected zoomTo(requestedScale: number): void {
    const scale = clampZoom(requestedScale);
    if (scale === MINIMUM_ZOOM) {
      this.carousel?.zoom.out();
      return;
    }
    // At the minimum scale, calls `zoom.in` twice. The first call centres the image. Without it, the carousel would
    // zoom into a corner.
    if (this.zoom() === MINIMUM_ZOOM) this.carousel?.zoom.in(MINIMUM_ZOOM);
    this.carousel?.zoom.in(scale);
  }

  protected zoomRange(slider: HTMLInputElement): void {
    slider.valueAsNumber = Math.round(slider.valueAsNumber);
    this.zoomTo(slider.valueAsNumber);
  }
}
