import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { PaginationStore, type PageRequest } from '@core/data/paging/pagination.store';
import type { AbstractRow, AbstractTag } from './abstract.model';
import { AbstractsApiService, type AbstractsQuery } from './abstracts-api.service';

type ModuleQuery = AbstractsQuery & { moduleId: number };

@Injectable()
export class AbstractsPaginationStore extends PaginationStore<AbstractRow, ModuleQuery> {
  private readonly api = inject(AbstractsApiService);
  private readonly appName = injectAppName();

  open(moduleId: number, tags: AbstractTag[]): void {
    this.initialise({ moduleId, page: 1, limit: 10, tags: tags.map(({ text }) => text) });
  }

  filterByTags(tags: AbstractTag[]): void {
    this.patchQuery({ tags: tags.map(({ text }) => text) });
  }

  protected fetchResource(request: PageRequest<ModuleQuery>) {
    return this.api.getSubmissions(this.appName(), request.moduleId, request);
  }
}
