import { Component, computed, inject, input } from '@angular/core';
import type { AppSettings } from '@core/app/app-settings.model';
import { EnvironmentService } from '@core/app/environment/environment.service';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { cssUrl } from '@core/content/links/css-url';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { QrComponent } from '../../../qr/ui/qr.component';
import { getQrData } from '../../data/badge-qr-data';
import type { BadgeDesign } from '../../data/badge.model';

@Component({
  selector: 'pv-badge',
  imports: [PersonIconComponent, PersonNameComponent, QrComponent, TranslatePipe, UnlessBrokenPipe],
  templateUrl: './badge.component.html',
  styleUrl: './badge.component.scss',
})
export class BadgeComponent {
  private readonly environment = inject(EnvironmentService);

  readonly badge = input.required<Partial<BadgeDesign>>();
  readonly person = input.required<AuthenticatedPerson>();
  readonly app = input.required<AppSettings>();

  protected readonly qrData = computed(() => getQrData(this.person(), this.app(), this.environment.SITE_URL));
  protected readonly headerStyle = computed(() => {
    const { logo_image, background_colour } = this.badge();
    return logo_image ? { 'background-image': cssUrl(logo_image) } : { 'background-color': background_colour };
  });
}
