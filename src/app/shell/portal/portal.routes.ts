import type { Routes } from '@angular/router';
import { provideTitleSelector } from '@core/app/title/title-selectors';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import type { RouteData } from '@core/routing/route-data';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { PORTAL_INFO_PATH, PortalEntryEffects } from './data/portal-entry.effects';
import { PortalApiActions } from './data/portal.actions';
import { PortalEffects } from './data/portal.effects';
import { portalFeature } from './data/portal.reducer';
import { PortalSelectors } from './data/portal.selectors';
import { PortalInfoPageComponent } from './pages/portal-info-page/portal-info-page.component';
import { PortalListPageComponent } from './pages/portal-list-page/portal-list-page.component';

export const PORTAL_ROUTES: Routes = [
  {
    path: '',
    providers: [
      provideState(portalFeature),
      provideEffects(PortalEffects, PortalEntryEffects),
      provideTitleSelector('portalDetail', PortalSelectors.selectTitle),
      provideNotFoundOn(PortalApiActions.getPortalInfoPageDataFailure),
    ],
    children: [
      { path: '', pathMatch: 'full', redirectTo: 'list' },
      { path: 'list', component: PortalListPageComponent },
      {
        path: `${PORTAL_INFO_PATH}/:portalAppId`,
        component: PortalInfoPageComponent,
        data: { title: { fromSelector: 'portalDetail' } } satisfies RouteData,
      },
    ],
  },
];
