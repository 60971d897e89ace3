import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-company-detail-address',
  imports: [TranslatePipe],
  template: `
    <div class="row">
      <span class="material-icons" aria-hidden="true">map</span>
      <p class="text">
        <bdi>{{ address() }}</bdi>
      </p>
      <button
        type="button"
        class="pv-icon-button"
        [attr.aria-label]="'COMPANIES_ARIA_LABEL_OPEN_ADDRESS' | translate"
        (click)="openAddress.emit()"
      >
        <span class="material-icons" aria-hidden="true">place</span>
      </button>
    </div>
  `,
  styleUrl: './_company-row.scss',
})
export class CompanyDetailAddressComponent {
  readonly address = input.required<string>();
  readonly openAddress = output();
}
