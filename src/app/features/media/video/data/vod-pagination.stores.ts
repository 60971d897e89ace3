import { inject, Injectable } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { injectAppName } from '@core/app/current-app-name';
import { PaginationStore, type PageQuery, type PageRequest } from '@core/data/paging/pagination.store';
import { RouterSelectors } from '@core/routing/router.selectors';
import { Store } from '@ngrx/store';
import { filter, map, take } from 'rxjs';
import type { Video } from './video.model';
import { VodApiService } from './vod-api.service';
import type { VodSection } from './vod.model';

abstract class VodPaginationStore<Row extends object, Query extends PageQuery = PageQuery> extends PaginationStore<
  Row,
  Query
> {
  private readonly currentModuleId = inject(Store).selectSignal(RouterSelectors.selectCurrentModuleId);
  protected readonly api = inject(VodApiService);
  protected readonly appName = injectAppName();

  protected moduleId(): number {
    return this.currentModuleId() ?? NaN;
  }
}

/** The videos of a library with the list layout. With a search text, only the matching videos. */
@Injectable()
export class VideoPaginationStore extends VodPaginationStore<Video> {
  /** The featured video among the first rows that load. Later pages and searches don't change it. */
  readonly featured$ = toObservable(this.rows).pipe(
    filter((rows) => rows.length > 0),
    take(1),
    map((rows) => rows.find(({ featured }) => featured)),
  );

  protected fetchResource(page: PageRequest) {
    return page.search
      ? this.api.search(this.appName(), this.moduleId(), page)
      : this.api.getModuleVideos(this.appName(), this.moduleId(), page);
  }
}

@Injectable()
export class SectionPaginationStore extends VodPaginationStore<VodSection> {
  protected fetchResource(page: PageRequest) {
    return this.api.getVodSections(this.appName(), this.moduleId(), page);
  }

  protected override idOf({ title_slug }: VodSection): string {
    return title_slug;
  }
}

type SectionQuery = PageQuery & { titleSlug: string };

@Injectable()
export class SectionVideoPaginationStore extends VodPaginationStore<Video, SectionQuery> {
  protected fetchResource(page: PageRequest<SectionQuery>) {
    return this.api.getSectionVideos(this.appName(), this.moduleId(), page.titleSlug, page);
  }
}

@Injectable()
export class VideoSearchPaginationStore extends VodPaginationStore<Video> {
  /** Shows no toast if the initial, empty search fails, because the user hasn't requested it. */
  protected override showsErrorToast() {
    return !!this.query().search;
  }

  protected fetchResource(page: PageRequest) {
    return this.api.search(this.appName(), this.moduleId(), page);
  }
}
