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
    @if (store.rows().length) {
      <section [attr.aria-label]="section().title">
        <pv-video-row
          [heading]="section().title"
          [videos]="store.rows()"
          [cardWidth]="265"
          [isLoading]="store.isLoading()"
          [hasReachedEnd]="store.hasReachedEnd()"
          (nextPage)="store.nextPage()"
        />
      </section>
    } @else if (store.isLoading()) {
      <div></div>
    } @else if (store.status() === 'failed') {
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

  protected readonly store = inject(SectionVideoPaginationStore);

  ngOnInit(): void {
    this.store.initialise({ page: 1, limit: 15, titleSlug: this.section().title_slug });
  }
}
