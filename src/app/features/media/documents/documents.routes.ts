import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { DocumentsEffects } from './data/documents.effects';
import { documentsFeature } from './data/documents.reducer';
import { DocumentsPageComponent } from './pages/documents-page.component';

export const DOCUMENTS_ROUTES: Routes = [
  {
    path: '',
    component: DocumentsPageComponent,
    providers: [provideState(documentsFeature), provideEffects(DocumentsEffects)],
  },
];
