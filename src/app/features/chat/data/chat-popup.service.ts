import { ApplicationRef, createComponent, DOCUMENT, inject, Service } from '@angular/core';
import { AppCoreFacadeService } from '@core/app-core/app-core-facade.service';
import { BREAKPOINTS, BreakpointService } from '@core/breakpoints/breakpoint.service';
import { EnvironmentService } from '@core/environment/environment.service';
import { ExperimentalModeService } from '@core/experimental/experimental-mode.service';
import { forUser } from '@core/scripts/import-script';
import { combineLatest, defer, distinctUntilChanged, map, Observable, switchMap } from 'rxjs';

@Service()
export class ChatPopupService {
  private readonly app = inject(ApplicationRef);
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly breakpoints = inject(BreakpointService);
  private readonly document = inject(DOCUMENT);
  private readonly environment = inject(EnvironmentService);

  /** Whether chats have their newer look, that of the `chat-v2` components. */
  useV2(): boolean {
    return ExperimentalModeService.isExperimentalModeOn() || this.environment.useV2Chat;
  }

  /** Whether chats open in the popup, not on a page of their own. */
  usePopup(): Observable<boolean> {
    const isNarrow$ = this.breakpoints.matches(`(max-width: ${BREAKPOINTS.Medium}px)`);
    return combineLatest([isNarrow$, this.appCore.getAppSettings()]).pipe(
      map(([isNarrow, settings]) => this.useV2() && !isNarrow && !!settings?.can_chat),
      distinctUntilChanged(),
    );
  }

  /**
   * Shows the popup for as long as the stream is followed. It is not one of Ionic's overlays,
   * since the page must stay usable behind it, but it stands beside them so that modals cover it.
   */
  show(): Observable<never> {
    return defer(() => forUser(() => import('../ui/chat-popup/chat-popup.component'))).pipe(
      switchMap(
        ({ ChatPopupComponent }) =>
          new Observable<never>(() => {
            const popup = createComponent(ChatPopupComponent, { environmentInjector: this.app.injector });
            const host = popup.location.nativeElement as HTMLElement;
            (this.document.querySelector('ion-app') ?? this.document.body).append(host);
            this.app.attachView(popup.hostView);
            return () => {
              popup.instance.handBackFocus();
              popup.destroy();
              host.remove();
            };
          }),
      ),
    );
  }
}
