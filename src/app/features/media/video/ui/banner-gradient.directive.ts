import { computed, Directive, input } from '@angular/core';
import { cssUrl } from '@core/content/links/css-url';

/** Sets a background image that fades into the primary colour towards the bottom and the side where text starts. */
@Directive({
  selector: '[pvBannerGradient]',
  host: { style: 'background: center / cover no-repeat border-box', '[style.background-image]': 'layers()' },
})
export class BannerGradientDirective {
  readonly pvBannerGradient = input.required<string | null>();

  protected readonly layers = computed(() => {
    const fade = (angle: number, end: number) =>
      `linear-gradient(${angle}deg, var(--pv-primary-color) 5%, transparent ${end}%)`;
    return [fade(0, 80), fade(document.dir === 'rtl' ? 270 : 90, 50), cssUrl(this.pvBannerGradient())].join();
  });
}
