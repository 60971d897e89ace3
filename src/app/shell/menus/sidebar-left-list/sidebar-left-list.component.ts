import { Component, inject, input, output } from '@angular/core';
import type { AppTheme } from '@core/app/app-settings.model';
import type { ColorShade } from '@core/app/branding/palette';
import { EnvironmentService } from '@core/app/environment/environment.service';
import type { PortalConfig } from '@core/app/portal/portal.model';
import { BannerAdComponent } from '@features/content/banner-ad/ui/banner-ad.component';
import { TranslatePipe } from '@ngx-translate/core';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { PoweredByComponent } from '@shared/powered-by/powered-by.component';
import { MenuFooterComponent } from '../menu-footer.component';
import type { MenuModule } from '../menu-state.service';
import { ModuleMenuComponent } from '../module-menu.component';

@Component({
  selector: 'pv-sidebar-left-list',
  imports: [
    BannerAdComponent,
    MenuFooterComponent,
    ModuleMenuComponent,
    PoweredByComponent,
    TranslatePipe,
    UnlessBrokenPipe,
  ],
  templateUrl: './sidebar-left-list.component.html',
  styleUrl: './sidebar-left-list.component.scss',
})
export class SidebarLeftListComponent {
  readonly modules = input.required<MenuModule[]>();
  readonly theme = input<AppTheme | null>();
  readonly showPoweredByLogo = input(false);
  readonly poweredByLogoShade = input.required<ColorShade>();
  readonly portalConfig = input<PortalConfig>();
  readonly selectedModule = input<number>();

  readonly toggleCollapse = output();
  readonly appBannerClick = output();
  readonly portalReturn = output();
  readonly openTosDialog = output();

  protected readonly vendorUrl = `https://${inject(EnvironmentService).pelvaroUrl}`;
}
