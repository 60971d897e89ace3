import type { Routes } from '@angular/router';
import { provideTitleSelector } from '@core/app/title/title-selectors';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { QandaListPageEffects } from './data/qanda-list-page.effects';
import { QandaPageEffects } from './data/qanda-page.effects';
import { QandaApiActions } from './data/qanda.actions';
import { qandaFeature } from './data/qanda.reducer';
import { qandaSelectors } from './data/qanda.selectors';
import { QandaListPageComponent } from './pages/qanda-list-page.component';
import { QandaPageComponent } from './pages/qanda-page/qanda-page.component';

export const QANDA_MODULE_ROUTES: Routes = [
  {
    path: '',
    component: QandaListPageComponent,
    providers: [provideState(qandaFeature), provideEffects(QandaListPageEffects)],
  },
];

export const QANDA_ROUTES: Routes = [
  {
    path: ':qandaId',
    component: QandaPageComponent,
    providers: [
      provideState(qandaFeature),
      provideEffects(QandaPageEffects),
      provideTitleSelector('qandaDetail', qandaSelectors.selectQandaTitle),
      provideNotFoundOn(QandaApiActions.getQandaPageDataFailure),
    ],
  },
];
