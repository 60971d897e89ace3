import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BrokenImagesService } from '@core/content/images/broken-images.service';
import { interval, map } from 'rxjs';
import { BannerAdService } from '../data/banner-ad.service';

const ROTATION_MS = 4000;

/** The event's sponsor banners, one at a time. Takes no space if there are none. */
@Component({
  selector: 'pv-banner-ad',
  template: `
    @if (banners().length) {
      <div class="banner-ad" aria-hidden="true" [class.inside-module]="moduleId()">
        <div class="banner-ad__card" [class.turning]="previous()" (click)="open()">
          @for (banner of banners(); track banner.id) {
            <img
              [src]="banner.image"
              [alt]="banner.url ?? ''"
              [class.isClickable]="banner.url"
              [class.shown]="banner === shown()"
              [class.gone]="banner === previous()"
            />
          }
        </div>
      </div>
    }
  `,
  styleUrl: './banner-ad.component.scss',
  host: { '[class.pv-size-unknown]': '!response()' },
})
export class BannerAdComponent {
  readonly moduleId = input<number>();

  private readonly bannerAds = inject(BannerAdService);
  private readonly brokenImages = inject(BrokenImagesService);
  private readonly count = toSignal(interval(ROTATION_MS).pipe(map((step) => step + 1)), { initialValue: 0 });

  protected readonly response = toSignal(this.bannerAds.getBannerAds());
  protected readonly banners = computed(
    () => this.response()?.filter(({ image }) => !this.brokenImages.has(image)) ?? [],
  );
  protected readonly shown = computed(() => this.banners()[this.count() % this.banners().length]);
  protected readonly previous = computed(() =>
    this.banners().length > 1 ? this.banners()[(this.count() - 1) % this.banners().length] : undefined,
  );

  protected open(): void {
    const banner = this.shown();
    if (banner) this.bannerAds.handleBannerClick(banner);
  }
}
