import { computed, inject, Service } from '@angular/core';
import { AppCoreActions } from '@core/app/app-core.actions';
import { NavigationFacadeService } from '@core/navigation/menus/navigation-facade.service';
import { NavigationUiActions } from '@core/navigation/menus/navigation-ui.actions';
import { SidebarService } from '@core/navigation/menus/sidebar.service';
import { MenuStateService } from '../menus/menu-state.service';

export type ToolbarButtonType = 'menu' | 'home' | 'apps';

/** The toolbar's first button. It opens the menu. If there is no menu, it leads to the portal or the home page. */
@Service()
export class ToolbarService {
  private readonly menu = inject(MenuStateService);
  private readonly navigation = inject(NavigationFacadeService);
  private readonly sidebar = inject(SidebarService);

  readonly menuButtonType = computed((): ToolbarButtonType | undefined => {
    // Offers the menu even if it failed to load, because it then contains a retry button.
    if (this.menu.hasFailed()) return 'menu';
    if (!this.menu.modulesLoaded()) return undefined;
    if (this.menu.modules().length > 1) return 'menu';
    return this.menu.portalConfig() ? 'apps' : 'home';
  });

  handleMenuButtonClick(): void {
    switch (this.menuButtonType()) {
      case 'menu':
        this.sidebar.open('left');
        break;
      case 'apps':
        this.navigation.dispatch(NavigationUiActions.portalReturnClick());
        break;
      case 'home':
        this.navigation.dispatch(AppCoreActions.navigateHome({ byTap: true }));
        break;
    }
  }
}
