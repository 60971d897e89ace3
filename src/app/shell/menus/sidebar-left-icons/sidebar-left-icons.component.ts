import { Component, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import type { AppTheme } from '@core/app/app-settings.model';
import type { PortalConfig } from '@core/app/portal/portal.model';
import { TranslatePipe } from '@ngx-translate/core';
import { TooltipDirective } from '@shared/directives/tooltip.directive';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { MenuFailedComponent } from '../menu-failed.component';
import type { MenuModule } from '../menu-state.service';
import { ModuleIconComponent } from '../module-icon.component';
import { ScrollToSelectedDirective } from '../scroll-to-selected.directive';

/** The collapsed left menu. */
@Component({
  selector: 'pv-sidebar-left-icons',
  imports: [
    MenuFailedComponent,
    ModuleIconComponent,
    RouterLink,
    ScrollToSelectedDirective,
    TooltipDirective,
    TranslatePipe,
    UnlessBrokenPipe,
  ],
  templateUrl: './sidebar-left-icons.component.html',
  styleUrl: './sidebar-left-icons.component.scss',
})
export class SidebarLeftIconsComponent {
  readonly modules = input.required<MenuModule[]>();
  readonly theme = input<AppTheme | null>();
  readonly portalConfig = input<PortalConfig>();
  readonly selectedModule = input<number>();

  readonly toggleCollapse = output();
  readonly appIconClick = output();
  readonly portalReturn = output();
}
