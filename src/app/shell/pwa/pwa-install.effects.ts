import { inject, Injectable } from '@angular/core';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { map } from 'rxjs';
import { PwaInstallActions } from './pwa-install.actions';

@Injectable()
export class PwaInstallEffects {
  private readonly actions$ = inject(Actions);
  private readonly hasAccess = inject(Store).selectSignal(AuthenticationSelectors.selectHasAppAccess);

  readonly goToWebVersion$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PwaInstallActions.goToWebVersion),
      map(() =>
        this.hasAccess()
          ? AppCoreActions.navigateHome({ byTap: true })
          : NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login] }),
      ),
    ),
  );
}
