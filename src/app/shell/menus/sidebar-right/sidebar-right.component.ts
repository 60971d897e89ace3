import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { I18nService } from '@core/app/i18n/i18n.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { NavigationFacadeService } from '@core/navigation/menus/navigation-facade.service';
import { NavigationUiActions } from '@core/navigation/menus/navigation-ui.actions';
import type { RightSidebarItem } from '@core/navigation/menus/navigation.model';
import { SidebarService } from '@core/navigation/menus/sidebar.service';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import { LanguageSelectionComponent } from '../language-selection/language-selection.component';
import { SidebarRightItemsService } from '../sidebar-right-items.service';

/** The user menu. */
@Component({
  selector: 'pv-sidebar-right',
  imports: [LanguageSelectionComponent, PersonNameComponent, TranslatePipe],
  templateUrl: './sidebar-right.component.html',
  styleUrl: './sidebar-right.component.scss',
  host: { class: 'pv-menu' },
})
export class SidebarRightComponent {
  private readonly itemsService = inject(SidebarRightItemsService);
  private readonly navigation = inject(NavigationFacadeService);
  private readonly sidebar = inject(SidebarService);
  protected readonly i18n = inject(I18nService);

  protected readonly items = toSignal(this.navigation.getRightSidebarItems(), { requireSync: true });
  protected readonly language = toSignal(this.i18n.language$);
  protected readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());

  protected onItemClick(item: RightSidebarItem): void {
    this.itemsService.run(item);
    this.closeSidebar();
  }

  protected loadLanguage(languageCode: string): void {
    this.navigation.dispatch(NavigationUiActions.loadLanguage({ languageCode }));
  }

  protected closeSidebar(): void {
    void this.sidebar.close('right');
  }
}
