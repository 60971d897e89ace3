import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { NavigationFacadeService } from '@core/navigation/menus/navigation-facade.service';
import { NavigationUiActions } from '@core/navigation/menus/navigation-ui.actions';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { TranslatePipe } from '@ngx-translate/core';
import { exhaustMap, Subject } from 'rxjs';
import { MenuStateService } from '../menu-state.service';
import { ModuleIconComponent } from '../module-icon.component';
import { TabbarMoreComponent } from '../tabbar-more.component';

@Component({
  selector: 'pv-tabbar',
  imports: [ModuleIconComponent, RouterLink, TranslatePipe],
  templateUrl: './tabbar.component.html',
  styleUrl: './tabbar.component.scss',
  host: { class: 'pv-menu' },
})
export class TabbarComponent {
  private readonly navigation = inject(NavigationFacadeService);
  private readonly overlays = inject(OverlayService);
  private readonly moreTapped = new Subject<void>();
  protected readonly readRetry = inject(ReadRetryService);
  protected readonly menu = inject(MenuStateService);
  protected readonly shouldShowLabels = computed(
    () => this.menu.settings()?.menu_settings?.show_tab_bar_labels ?? true,
  );

  constructor() {
    this.moreTapped
      .pipe(
        exhaustMap(() =>
          this.overlays.openModal({ component: () => Promise.resolve(TabbarMoreComponent), label: 'TABBAR_MENU' }),
        ),
        takeUntilDestroyed(),
      )
      .subscribe((choice) => {
        if (choice === 'terms') this.navigation.dispatch(NavigationUiActions.openTermsAndConditions());
        if (choice === 'portal') this.navigation.dispatch(NavigationUiActions.portalReturnClick());
      });
  }

  protected openMore(): void {
    this.moreTapped.next();
  }
}
