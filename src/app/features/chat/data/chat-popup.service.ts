import { ApplicationRef, createComponent, inject, Service } from '@angular/core';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { EnvironmentService } from '@core/app/environment/environment.service';
import { ExperimentalModeService } from '@core/app/environment/experimental-mode.service';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { failFast } from '@core/device/scripts/import-script';
import { combineLatest, defer, distinctUntilChanged, map, Observable, switchMap } from 'rxjs';

@Service()
export class ChatPopupService {
  private readonly app = inject(ApplicationRef);
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly breakpoints = inject(BreakpointService);
  private readonly environment = inject(EnvironmentService);

  /** Whether chats have the newer design, that is, the `chat-v2` components. */
  useV2(): boolean {
    return ExperimentalModeService.isExperimentalModeOn() || this.environment.useV2Chat;
  }

  /** Whether chats open in the popup instead of on their own page. */
  usePopup(): Observable<boolean> {
    const isNarrow$ = this.breakpoints.matches(`(max-width: ${BREAKPOINTS.Medium}px)`);
    return combineLatest([isNarrow$, this.appCore.getAppSettings()]).pipe(
      map(([isNarrow, settings]) => this.useV2() && !isNarrow && !!settings?.can_chat),
      distinctUntilChanged(),
    );
  }

  /**
   * Shows the popup until the caller unsubscribes. The popup isn't an Ionic overlay, because the page must stay usable.
   * But it is next to Ionic's overlays in the DOM, so that modals cover it.
   */
  show(): Observable<never> {
    return defer(() => failFast(() => import('../ui/chat-popup/chat-popup.component'))).pipe(
      switchMap(
        ({ ChatPopupComponent }) =>
          new Observable<never>(() => {
            const popup = createComponent(ChatPopupComponent, { environmentInjector: this.app.injector });
            const host = popup.location.nativeElement as HTMLElement;
            (document.querySelector('ion-app') ?? document.body).append(host);
            this.app.attachView(popup.hostView);
            return () => {
              popup.instance.restoreFocus();
              popup.destroy();
              host.remove();
            };
          }),
      ),
    );
  }
}
