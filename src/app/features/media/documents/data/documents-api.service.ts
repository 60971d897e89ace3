import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { modulePath } from '@core/api/http/module-path';
import type { Document, DocumentModuleSettings } from '@core/api/models/document.model';
import type { Observable } from 'rxjs';

const LIST_QUERY = { fields: 'id,name,mimetype,icon_toggle,thumbnail,link' };

@Service()
export class DocumentsApiService {
  private readonly api = inject(ApiClient);

  getDocuments(appName: string): Observable<Document[]> {
    return this.api.get(appName, apiPath`/documents/`, LIST_QUERY);
  }

  getModuleDocuments(appName: string, moduleId: number): Observable<Document[]> {
    return this.api.get(appName, apiPath`/modules/${moduleId}/document/documents/`, LIST_QUERY);
  }

  getDocumentModule(appName: string, moduleId: number): Observable<DocumentModuleSettings> {
    return this.api.get(appName, modulePath('document', moduleId));
  }
}
