import { Component, input } from '@angular/core';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { TranslatePipe } from '@ngx-translate/core';
import { QrComponent } from '../../qr/ui/qr.component';

/** The back of the user's own card, with their QR code next to the projected content. */
@Component({
  selector: 'pv-business-card-reverse',
  imports: [QrComponent, TranslatePipe],
  template: `
    @if (person().badge_code; as code) {
      <pv-qr [attr.aria-label]="'QR_MY_CODE_ARIA_LABEL' | translate" [data]="code" [size]="120" />
    }
    <ng-content />
  `,
  styles: `
    @use 'business-card' as card;

    :host {
      @include card.shape;

      display: flex;
      align-items: center;
      justify-content: space-evenly;
      background: #2f2f2f;
      box-shadow: var(--pv-shadow-raised);
    }

    pv-qr {
      inline-size: min(150px, 45%);
      border-radius: 6px;
    }
  `,
})
export class BusinessCardReverseComponent {
  readonly person = input.required<Pick<AuthenticatedPerson, 'badge_code'>>();
}
