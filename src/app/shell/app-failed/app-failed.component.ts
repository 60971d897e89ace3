import { Location } from '@angular/common';
import { Component, DestroyRef, inject, input, signal, computed, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { AppCoreFacadeService } from '@core/app-core/app-core-facade.service';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { injectAppName } from '@core/app-core/current-app-name';
import { ContainerService } from '@core/container/container.service';
import { I18nService } from '@core/i18n/i18n.service';
import { ROOT_ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, ofType } from '@ngrx/effects';
import { NotificationsComponent } from '@shared/notifications/notifications.component';
import { delayWhen, of, take, timer } from 'rxjs';
import { SplashScreenService } from '../start/splash-screen.service';
import { rememberedPage } from '../routes/remembered-page';
import { StartFailureComponent } from '../start/start-failure/start-failure.component';

const RETRY_LOCK_MS = 1000;

@Component({
  selector: 'pv-app-failed',
  imports: [NotificationsComponent, StartFailureComponent],
  templateUrl: './app-failed.component.html',
})
export class AppFailedComponent implements OnInit {
  readonly appName = input.required<string>();

  private readonly actions$ = inject(Actions);
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly container = inject(ContainerService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly location = inject(Location);
  private readonly openApp = injectAppName();
  private readonly router = inject(Router);

  protected readonly isRunningInContainer = computed(() => this.container.isRunningInContainer(this.appName()));
  protected readonly retrying = signal(false);

  constructor() {
    // The event's own language comes with the settings that are missing.
    inject(I18nService).useLanguage('en');
    inject(SplashScreenService).hide();
  }

  ngOnInit(): void {
    // Opened by its address, as after a reload: nothing has been tried yet.
    if (!this.openApp()) this.retry();
  }

  protected retry(): void {
    if (this.retrying()) return;
    this.retrying.set(true);
    const appName = this.appName();
    const { initialiseApp, initialiseAppFailure, initialiseAppSuccess } = AppCoreActions;

    this.actions$
      .pipe(
        ofType(initialiseAppSuccess, initialiseAppFailure),
        take(1),
        delayWhen(({ type }) => (type === initialiseAppFailure.type ? timer(RETRY_LOCK_MS) : of(0))),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(({ type }) => {
        if (type === initialiseAppFailure.type) this.retrying.set(false);
        else
          void this.router.navigateByUrl(rememberedPage(this.location.getState()) ?? `/${appName}`, {
            replaceUrl: true,
          });
      });
    this.appCore.dispatch(initialiseApp({ appName }));
  }

  protected returnToContainer(): void {
    void this.router.navigate(['/', ROOT_ROUTE_PATHS.container]);
  }
}
