import { inject, Injectable } from '@angular/core';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { map, withLatestFrom } from 'rxjs';
import { PwaInstallActions } from './pwa-install.actions';

@Injectable()
export class PwaInstallEffects {
  private readonly actions$ = inject(Actions);
  private readonly authentication = inject(AuthenticationFacadeService);

  readonly goToWebVersion$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PwaInstallActions.goToWebVersion),
      withLatestFrom(this.authentication.hasAppAccess()),
      map(([, hasAccess]) =>
        hasAccess
          ? AppCoreActions.navigateHome({ byTap: true })
          : NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login] }),
      ),
    ),
  );
}
