import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BrokenImagesService } from '@core/content/images/broken-images.service';
import { interval, map } from 'rxjs';
import { BannerAdService } from '../data/banner-ad.service';

const ROTATION_MS = 4000;

/** The event's sponsor banners, one at a time. Without banners, the component takes no space. */
@Component({
  selector: 'pv-banner-ad',
  template: `
    @if (banners().length) {
      <div class="banner-ad" aria-hidden="true" [class.inside-module]="moduleId()">
        <div class="banner-ad__card" [class.turning]="previousBanner()" (click)="open()">
          @for (banner of banners(); track banner.id) {
            <img
              [src]="banner.image"
              [alt]="banner.url ?? ''"
              [class.isClickable]="banner.url"
              [class.shown]="banner === visibleBanner()"
              [class.gone]="banner === previousBanner()"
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

  private readonly bannerAdService = inject(BannerAdService);
  private readonly brokenImages = inject(BrokenImagesService);
  private readonly rotationCount = toSignal(interval(ROTATION_MS).pipe(map((step) => step + 1)), { initialValue: 0 });

  protected readonly response = toSignal(this.bannerAdService.getBannerAds());
  protected readonly banners = computed(
    () => this.response()?.filter(({ image }) => !this.brokenImages.has(image)) ?? [],
  );
  protected readonly visibleBanner = computed(() => this.banners()[this.rotationCount() % this.banners().length]);
  protected readonly previousBanner = computed(() =>
    this.banners().length > 1 ? this.banners()[(this.rotationCount() - 1) % this.banners().length] : undefined,
  );

  protected open(): void {
    const banner = this.visibleBanner();
    if (banner) this.bannerAdService.handleBannerClick(banner);
  }
}
