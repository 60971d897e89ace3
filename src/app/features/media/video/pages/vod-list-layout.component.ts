import { Component, computed, inject, input } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { SearchBarComponent } from '@shared/search-bar/search-bar.component';
import { VideoPaginationStore } from '../data/vod-pagination.stores';
import type { VodModule } from '../data/vod.model';
import { FeaturedVideoBannerComponent } from '../ui/featured-video-banner/featured-video-banner.component';
import { VideoRowComponent } from '../ui/video-row/video-row.component';

@Component({
  selector: 'pv-vod-list-layout',
  imports: [FeaturedVideoBannerComponent, LoadStateComponent, SearchBarComponent, VideoRowComponent],
  providers: [VideoPaginationStore],
  template: `
    @if (featured(); as featured) {
      <pv-search-bar [search]="search" />
      <div class="library">
        <pv-featured-video-banner [featuredVideo]="featured" />
        @if (videos().length || !videoStore.hasReachedEnd()) {
          <pv-video-row
            class="pv-video-card-group"
            [videos]="videos()"
            [scrollOnWheel]="true"
            [isLoading]="videoStore.isLoading()"
            [hasReachedEnd]="videoStore.hasReachedEnd()"
            (nextPage)="videoStore.nextPage()"
          >
            <div class="intro">
              <h2>{{ moduleData().page_title }}</h2>
              <p>{{ moduleData().page_description }}</p>
            </div>
          </pv-video-row>
        }
      </div>
    } @else {
      <pv-load-state [empty]="true" [status]="videoStore.status()" />
    }
  `,
  styles: `
    @use './layout';
    @use '../on-primary';

    pv-video-row {
      --video-row-side: 200px;

      margin-block: var(--pv-space-6);
    }

    h2 {
      @include on-primary.line-clamp(3);

      margin-block-end: var(--pv-space-2);
      font-size: var(--pv-font-heading);
    }

    p {
      @include on-primary.line-clamp(6);

      font-size: var(--pv-font-small);
    }
  `,
})
export class VodListLayoutComponent {
  readonly moduleData = input.required<VodModule>();

  protected readonly videoStore = inject(VideoPaginationStore);
  protected readonly search = this.videoStore.createAndListenToSearch();
  protected readonly featured = toSignal(this.videoStore.featured$);
  protected readonly videos = computed(() => this.videoStore.rows().filter(({ featured }) => !featured));

  constructor() {
    const previousSearch = keepPageState('search', () => this.search.value)();
    this.videoStore.initialise({ page: 1, limit: 15 });
    // Restores the previous search, but only after the first page of all videos has loaded, because that page
    // determines the featured video.
    if (previousSearch)
      this.videoStore.featured$.pipe(takeUntilDestroyed()).subscribe(() => this.search.setValue(previousSearch));
  }
}
