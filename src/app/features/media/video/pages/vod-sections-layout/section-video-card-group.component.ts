import { Component, inject, input, type OnInit } from '@angular/core';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { SectionVideoPaginationStore } from '../../data/vod-pagination.stores';
import type { VodSection } from '../../data/vod.model';
import { VideoRowComponent } from '../../ui/video-row/video-row.component';

@Component({
  selector: 'pv-section-video-card-group',
  imports: [LoadStateComponent, VideoRowComponent],
  providers: [SectionVideoPaginationStore],
  template: `
    @if (videoStore.rows().length) {
      <section [attr.aria-label]="section().title">
        <pv-video-row
          [heading]="section().title"
          [videos]="videoStore.rows()"
          [cardWidth]="265"
          [isLoading]="videoStore.isLoading()"
          [hasReachedEnd]="videoStore.hasReachedEnd()"
          (nextPage)="videoStore.nextPage()"
        />
      </section>
    } @else if (videoStore.isLoading()) {
      <div></div>
    } @else if (videoStore.status() === 'failed') {
      <section [attr.aria-label]="section().title">
        <h2>{{ section().title }}</h2>
        <pv-load-state status="failed" />
      </section>
    }
  `,
  styles: `
    section {
      margin-block-end: var(--pv-space-6);
    }

    h2 {
      padding-inline: var(--gutter);
      font-size: var(--pv-font-heading);
    }

    pv-load-state {
      color: var(--pv-default-text-color);
    }

    // As high as a loaded row, so that the sections below don't move.
    div {
      block-size: 336px;
    }
  `,
})
export class SectionVideoCardGroupComponent implements OnInit {
  readonly section = input.required<VodSection>();

  protected readonly videoStore = inject(SectionVideoPaginationStore);

  ngOnInit(): void {
    this.videoStore.initialise({ page: 1, limit: 15, titleSlug: this.section().title_slug });
  }
}
