import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { AppCoreApiService } from '@core/app/app-core-api.service';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { ContainerService } from '@core/app/environment/container.service';
import { PortalService } from '@core/app/portal/portal.service';
import { withLeaveCallback } from '@core/routing/leave-callback';
import { userNavigations } from '@core/routing/user-navigations';
import { Store } from '@ngrx/store';
import { forkJoin, takeUntil } from 'rxjs';
import { parseActionLink } from './parse-deeplink';

/** Opens the page that an alert's action link names, such as a session. The page may belong to another event. */
@Service()
export class DeeplinkService {
  private readonly api = inject(AppCoreApiService);
  private readonly container = inject(ContainerService);
  private readonly portal = inject(PortalService);
  private readonly router = inject(Router);
  private readonly store = inject(Store);
  private readonly settings = this.store.selectSignal(AppCoreSelectors.selectAppSettings);
  private readonly pushUserId = this.store.selectSignal(AppCoreSelectors.selectOneSignalUserId);

  handle(url: string): void {
    const link = parseActionLink(url);
    if (!link) return;
    const { targetAppUrl, page, id } = link;

    const target$ = forkJoin([this.api.getAppSettings(targetAppUrl), this.container.isContainerApp(targetAppUrl)]);
    target$.pipe(takeUntil(userNavigations(this.router))).subscribe({
      next: ([target, isContainer]) => {
        const storeOrigin = () =>
          isContainer ? this.container.setApp(target.url_name) : this.storePortal(target.url_name);
        const isOpen = target.url_name === this.settings()?.url_name;
        // For another event, `withLeaveCallback` calls `storeOrigin` later, if the current page allows the navigation.
        if (isOpen) storeOrigin();
        void this.router.navigate(
          ['/', target.url_name, page, id],
          isOpen ? { info: 'by tap' } : withLeaveCallback(storeOrigin),
        );
      },
      error: (error: unknown) => console.warn('The event of a deep link could not be loaded.', error),
    });
  }

  private storePortal(target: string): void {
    const current = this.settings();
    if (!current || current.url_name === target) return;
    this.portal.setPortalConfigForApp(target, {
      target,
      portal: current.url_name,
      portal_name: current.name,
      oneSignalUserId: this.pushUserId(),
    });
  }
}
