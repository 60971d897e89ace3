import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { DownloadService } from '@core/content/links/download.service';
import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { firstValueFrom } from 'rxjs';
import { DocumentsApiService } from './documents-api.service';

@Service()
export class DocumentsService {
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(DocumentsApiService);
  private readonly appName = injectAppName();
  private readonly downloads = inject(DownloadService);
  private readonly urlUtility = inject(UrlUtilityService);

  /** Opens a document that the user has tapped in a list, and reports the tap to the analytics. */
  openDocument(documentId: number, link: string): Promise<void> {
    this.analytics.clickItem('document_list_item', documentId);
    return this.downloads.download(link);
  }

  /** Opens a document by its id, for an organiser's "open document" action. Reports no tap to the analytics. */
  async handleDocument(documentId: number): Promise<void> {
    const requestedOn = location.href;
    const documents = await firstValueFrom(this.api.getDocuments(this.appName()));
    await this.urlUtility.open(documents.find(({ id }) => id === documentId)?.link, requestedOn);
  }
}
