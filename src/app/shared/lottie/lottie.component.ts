import { afterRenderEffect, Component, ElementRef, inject, input, ViewEncapsulation } from '@angular/core';
import { from } from 'rxjs';

export type AnimationName = 'no-data' | 'warning' | 'completed';

/** Plays one of the app's animations once, in the event's colours. Its space is reserved while it loads. */
@Component({
  selector: 'pv-lottie',
  template: '',
  styleUrl: './lottie.component.scss',
  // The player creates the shapes, so scoped styles wouldn't apply to them.
  encapsulation: ViewEncapsulation.None,
  host: { 'aria-hidden': 'true' },
})
export class LottieComponent {
  readonly name = input.required<AnimationName>();

  constructor() {
    const container = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

    afterRenderEffect((onCleanup) => {
      const path = `/assets/lottie-animations/${this.name()}.json`;
      const playing = from(import('lottie-web/build/player/lottie_light')).subscribe({
        next: ({ default: player }) => {
          const autoplay = !matchMedia('(prefers-reduced-motion: reduce)').matches;
          const animation = player.loadAnimation({ container, path, autoplay, loop: false });
          if (!autoplay) {
            animation.addEventListener('DOMLoaded', () => animation.goToAndStop(animation.totalFrames - 1, true));
          }
          destroy = () => animation.destroy();
        },
        error: (error: unknown) => console.warn('The animation player could not be loaded.', error),
      });
      let destroy = () => playing.unsubscribe();
      onCleanup(() => destroy());
    });
  }
}
