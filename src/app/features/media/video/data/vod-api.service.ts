import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath, type ApiPath } from '@core/api/http/api-path';
import type { TablePage } from '@core/api/http/api.model';
import { modulePath } from '@core/api/http/module-path';
import type { PageRequest } from '@core/data/paging/pagination.store';
import type { Video } from './video.model';
import type { VodModule, VodSection } from './vod.model';

@Service()
export class VodApiService {
  private readonly api = inject(ApiClient);

  getVodModule(appName: string, moduleId: number) {
    return this.api.get<VodModule>(appName, modulePath('videolibrary', moduleId));
  }

  getVodSections(appName: string, moduleId: number, page: PageRequest) {
    return this.getPage<VodSection>(appName, apiPath`/modules/${moduleId}/videolibrary/sections/table/`, page);
  }

  getModuleVideos(appName: string, moduleId: number, page: PageRequest) {
    return this.getPage<Video>(appName, apiPath`/modules/${moduleId}/videolibrary/videos/table/`, page);
  }

  getSectionVideos(appName: string, moduleId: number, titleSlug: string, page: PageRequest) {
    const path = apiPath`/modules/${moduleId}/videolibrary/sections/${titleSlug}/videos/table/`;
    return this.getPage<Video>(appName, path, page);
  }

  search(appName: string, moduleId: number, page: PageRequest) {
    return this.getPage<Video>(appName, apiPath`/modules/${moduleId}/videolibrary/search/`, page);
  }

  likeVideo(appName: string, videoId: number) {
    return this.api.post<unknown>(appName, apiPath`/videos/${videoId}/like/`);
  }

  unlikeVideo(appName: string, videoId: number) {
    return this.api.post<unknown>(appName, apiPath`/videos/${videoId}/unlike/`);
  }

  private getPage<Row>(appName: string, path: ApiPath, { search, offset, limit }: PageRequest) {
    return this.api.get<TablePage<Row>>(appName, path, { search, offset, limit });
  }
}
