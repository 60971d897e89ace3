import { Component, input, output } from '@angular/core';
import type { IdentityProvider } from '@core/authentication/authentication.model';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';

@Component({
  selector: 'pv-login-identity-providers',
  imports: [IonButton, TranslatePipe, UnlessBrokenPipe],
  template: `
    @for (provider of identityProviders(); track provider.id) {
      @let hint =
        provider.override_login_prompt || ('AUTHENTICATION_SSO_DEFAULT_HINT' | translate: { provider: provider.label });
      <div
        class="pv-card identity-provider-card"
        role="group"
        [class]="'identity-provider-card-' + provider.id"
        [class.has-logo]="provider.logo_image"
        [attr.aria-label]="hint"
      >
        <p>{{ hint }}</p>
        @if (provider.logo_image?.image_url | unlessBroken; as logo) {
          <img [src]="logo" [alt]="provider.label || ''" />
        }
        <ion-button fill="outline" (click)="identityProvider.emit(provider)">
          {{ 'AUTHENTICATION_SSO_SIGN_IN_BUTTON' | translate }}
        </ion-button>
      </div>
    }
  `,
  styleUrl: './login-identity-providers.component.scss',
  host: { class: 'pv-stack' },
})
export class LoginIdentityProvidersComponent {
  readonly identityProviders = input.required<readonly IdentityProvider[]>();
  readonly identityProvider = output<IdentityProvider>();
}
