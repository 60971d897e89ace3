import { Component, inject, input } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { ScrollLoaderComponent } from '@shared/scrolling/scroll-loader/scroll-loader.component';
import { SearchBarComponent } from '@shared/search-bar/search-bar.component';
import { debounceTime } from 'rxjs';
import { VodFacadeService } from '../../data/vod-facade.service';
import { SectionPaginationStore, VideoSearchPaginationStore } from '../../data/vod-pagination.stores';
import { VodActions } from '../../data/vod.actions';
import type { VodModule } from '../../data/vod.model';
import { BannerGradientDirective } from '../../ui/banner-gradient.directive';
import { VideoCardComponent } from '../../ui/video-card/video-card.component';
import { SectionVideoCardGroupComponent } from './section-video-card-group.component';

const SHOW_RESULTS_MS = 100;

@Component({
  selector: 'pv-vod-sections-layout',
  imports: [
    BannerGradientDirective,
    LoadingSpinnerComponent,
    LoadStateComponent,
    ScrollLoaderComponent,
    SearchBarComponent,
    SectionVideoCardGroupComponent,
    TranslatePipe,
    VideoCardComponent,
  ],
  providers: [SectionPaginationStore, VideoSearchPaginationStore],
  templateUrl: './vod-sections-layout.component.html',
  styleUrl: './vod-sections-layout.component.scss',
})
export class VodSectionsLayoutComponent {
  private readonly vod = inject(VodFacadeService);

  readonly moduleData = input.required<VodModule>();

  protected readonly sections = inject(SectionPaginationStore);
  protected readonly results = inject(VideoSearchPaginationStore);
  private readonly previousSearch = keepPageState('search', () => this.search.value);
  protected readonly search = this.results.createAndListenToSearch(this.previousSearch());
  protected readonly isSearching = toSignal(this.vod.isSearching(), { requireSync: true });

  constructor() {
    this.sections.initialise({ page: 1, limit: 5 });
    this.results.initialise({ page: 1, limit: 25, search: this.search.value });
    if (this.search.value) this.vod.dispatch(VodActions.searchActive({ active: true }));
    this.search.valueChanges
      .pipe(debounceTime(SHOW_RESULTS_MS), takeUntilDestroyed())
      .subscribe((text) => this.vod.dispatch(VodActions.searchActive({ active: text.length > 0 })));
  }
}
