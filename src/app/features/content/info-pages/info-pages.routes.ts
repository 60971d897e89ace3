import type { Routes } from '@angular/router';
import { provideTitleSelector } from '@core/app/title/title-selectors';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { InfoPageEffects } from './data/info-page.effects';
import { infoPageFeature } from './data/info-page.reducer';
import { InfoPageDetailsComponent } from './pages/info-page-details/info-page-details.component';
import { InfoPageListPageComponent } from './pages/info-page-list-page.component';

const providers = [
  provideState(infoPageFeature),
  provideEffects(InfoPageEffects),
  provideTitleSelector('infoPageDetail', infoPageFeature.selectTitle),
];

export const INFO_PAGE_LIST_ROUTES: Routes = [{ path: '', component: InfoPageListPageComponent, providers }];

export const INFO_PAGE_ROUTES: Routes = [{ path: ':infoPageId', component: InfoPageDetailsComponent, providers }];
