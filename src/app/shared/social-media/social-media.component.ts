import { Component, computed, input } from '@angular/core';
import type { SocialInfo } from '@core/api/models/social-info.model';
import { ExternalHrefDirective } from '../directives/external-href.directive';
import { IconComponent } from '../icon/icon.component';
import { socialProfileUrl, type AccountOwner } from './social-profile-url';

@Component({
  selector: 'pv-social-media',
  imports: [ExternalHrefDirective, IconComponent],
  template: `
    <button type="button" class="pv-icon-button" [attr.aria-label]="socialInfo().site" [pvExternalHref]="url()">
      <pv-svg-icon [name]="socialInfo().site" />
    </button>
  `,
  styles: `
    :host {
      display: inline-flex;
      color: var(--pv-default-text-color);
    }

    pv-svg-icon {
      inline-size: 32px;
      block-size: 32px;
      padding: 2px;
    }
  `,
})
export class SocialMediaComponent {
  readonly socialInfo = input.required<Pick<SocialInfo, 'site' | 'info'>>();
  readonly owner = input<AccountOwner>('person');
  protected readonly url = computed(() => socialProfileUrl(this.socialInfo(), this.owner()));
}
