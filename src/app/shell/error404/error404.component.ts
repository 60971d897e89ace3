import { booleanAttribute, Component, ElementRef, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { AppCoreActions } from '@core/app/app-core.actions';
import { injectAppName } from '@core/app/current-app-name';
import { NavigationSelectors } from '@core/navigation/menus/navigation.selectors';
import { pathSegments } from '@core/routing/path-segments';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { IonButton } from '@ionic/angular/ion-button';
import { Store } from '@ngrx/store';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { LottieComponent } from '@shared/lottie/lottie.component';
import { AppReloadService } from '../reload/app-reload.service';

@Component({
  selector: 'pv-error404',
  imports: [IonButton, LoadingSpinnerComponent, LottieComponent, TranslatePipe],
  templateUrl: './error404.component.html',
  styleUrl: './error404.component.scss',
})
export class Error404Component {
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly appName = injectAppName();
  private readonly homeId = inject(Store).selectSignal(NavigationSelectors.homeId);
  private readonly appReload = inject(AppReloadService);
  private readonly router = inject(Router);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly readRetry = inject(ReadRetryService);

  /** Set this if the page's data failed to load, to show a retry button. The page appears when a retry succeeds. */
  readonly canRetry = input(false, { transform: booleanAttribute });

  protected tryAgain(): void {
    // Moves the focus to the main region, because the retry button is about to be removed.
    this.host.closest('main')?.focus({ preventScroll: true });
    this.readRetry.tryAgain();
  }

  protected onHomepage(): void {
    if (this.isHomeReplaced()) this.appReload.reload(`/${this.appName()}`);
    else this.appCore.dispatch(AppCoreActions.navigateHome({ byTap: true }));
  }

  /**
   * Whether the home module's own page was not found. Organisers may have replaced the home page, so the app must be
   * reloaded to open the new home page. But if only a record of the module is missing, such as a session, the home page
   * still works.
   */
  private isHomeReplaced(): boolean {
    const { extras, previousNavigation } = this.router.lastSuccessfulNavigation() ?? {};
    const [, page, moduleId, , entry] = pathSegments(previousNavigation?.finalUrl?.toString() ?? '');
    return !!extras?.replaceUrl && page === ROUTE_PATHS.module && moduleId === String(this.homeId()) && !entry;
  }
}
