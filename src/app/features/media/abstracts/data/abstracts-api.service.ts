import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { TablePage } from '@core/api/http/api.model';
import type { PageQuery, PageRequest } from '@core/data/paging/pagination.store';
import type { AbstractRow, AbstractsModuleSettings, AbstractSubmission, AbstractTag } from './abstract.model';

export interface AbstractsQuery extends PageQuery {
  /** The tags' `text` fields, not their ids. */
  tags: string[];
}

@Service()
export class AbstractsApiService {
  private readonly api = inject(ApiClient);

  getAbstractModule(appName: string, moduleId: number) {
    return this.api.get<AbstractsModuleSettings>(appName, apiPath`/modules/${moduleId}/abstracts/`);
  }

  getSubmissions(
    appName: string,
    moduleId: number,
    { page, limit, offset, search, tags }: PageRequest<AbstractsQuery>,
  ) {
    const path = apiPath`/modules/${moduleId}/abstracts/submissions/table/`;
    return this.api.get<TablePage<AbstractRow>>(appName, path, { page, limit, offset, search, tags });
  }

  getSubmission(appName: string, moduleId: number, submissionId: number) {
    const path = apiPath`/modules/${moduleId}/abstracts/submissions/${submissionId}/`;
    return this.api.get<AbstractSubmission>(appName, path, { expand: '~all' });
  }

  getTags(appName: string, moduleId: number) {
    return this.api.get<AbstractTag[]>(appName, apiPath`/modules/${moduleId}/abstracts/tags/`);
  }

  likeSubmission(appName: string, moduleId: number, submissionId: number) {
    const path = apiPath`/modules/${moduleId}/abstracts/submissions/${submissionId}/like/`;
    return this.api.post<unknown>(appName, path, true);
  }

  unlikeSubmission(appName: string, moduleId: number, submissionId: number) {
    const path = apiPath`/modules/${moduleId}/abstracts/submissions/${submissionId}/unlike/`;
    return this.api.post<unknown>(appName, path, true);
  }
}
