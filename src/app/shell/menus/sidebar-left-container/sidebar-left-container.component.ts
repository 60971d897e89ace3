import { afterNextRender, Component, ElementRef, inject, Injector } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BrandingService } from '@core/app/branding/branding.service';
import { NavigationFacadeService } from '@core/navigation/menus/navigation-facade.service';
import { NavigationUiActions } from '@core/navigation/menus/navigation-ui.actions';
import { SidebarService } from '@core/navigation/menus/sidebar.service';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { MenuStateService } from '../menu-state.service';
import { SidebarLeftIconsComponent } from '../sidebar-left-icons/sidebar-left-icons.component';
import { SidebarLeftListComponent } from '../sidebar-left-list/sidebar-left-list.component';

@Component({
  selector: 'pv-sidebar-left-container',
  imports: [LoadingSpinnerComponent, SidebarLeftIconsComponent, SidebarLeftListComponent],
  templateUrl: './sidebar-left-container.component.html',
  styles: `
    :host {
      position: relative;
      overflow: hidden;
      padding-block-start: var(--ion-safe-area-top, 0);
    }

    pv-loading-spinner {
      --pv-spinner-color: currentColor;
    }
  `,
  host: { class: 'pv-menu' },
})
export class SidebarLeftContainerComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly navigation = inject(NavigationFacadeService);
  private readonly sidebar = inject(SidebarService);
  protected readonly menu = inject(MenuStateService);
  protected readonly logoShade = toSignal(inject(BrandingService).contentOnSidebarShade$, { initialValue: 'light' });

  protected goHome(): void {
    this.navigation.dispatch(NavigationUiActions.appImageClicked());
    void this.sidebar.close('left');
  }

  protected returnToPortal(): void {
    this.navigation.dispatch(NavigationUiActions.portalReturnClick());
    void this.sidebar.close('left');
  }

  protected openTerms(): void {
    this.navigation.dispatch(NavigationUiActions.openTermsAndConditions());
  }

  protected toggleCollapse(): void {
    this.navigation.dispatch(NavigationUiActions.toggleLeftSidebarCollapsed());
    // The expanded and the collapsed menu have different buttons. Focuses the new button, because the pressed button is
    // removed.
    afterNextRender(() => this.host.querySelector<HTMLElement>('[aria-expanded]')?.focus({ preventScroll: true }), {
      injector: this.injector,
    });
  }
}
