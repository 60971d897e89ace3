import type { Document, DocumentModuleSettings } from '@core/api/models/document.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';

export const DocumentsPageActions = createActionGroup({
  source: 'Documents Page',
  events: {
    'Enter page': props<{ moduleId: number }>(),
    'Leave page': emptyProps(),
    'Refresh Page Data': props<{ moduleId: number }>(),
    'Submit Search': props<{ searchTerm: string }>(),
    'Select Document': props<{ documentId: number; documentLink: string }>(),
  },
});

export const DocumentsApiActions = createActionGroup({
  source: 'Documents Api',
  events: {
    'Get Documents Page Data Success': props<{ documents: Document[]; documentModule: DocumentModuleSettings }>(),
    'Get Documents Page Data Failure': props<{ error: unknown }>(),
  },
});
