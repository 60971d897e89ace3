import { Component, computed, input, output } from '@angular/core';
import type { MfaDevice } from '@core/authentication/mfa.model';
import { americanOrDeviceLanguage } from '@core/util/text/device-language';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-user-mfa-device-item',
  imports: [TranslatePipe],
  template: `
    <dl>
      <div>
        <dt>{{ 'ACCOUNT_SETTINGS_VERIFICATION_DEVICE_NAME' | translate }}</dt>
        <dd>{{ device().device_name }}</dd>
      </div>
      <div>
        <dt>{{ 'ACCOUNT_SETTINGS_VERIFICATION_DATE_ADDED' | translate }}</dt>
        <dd>{{ dateAdded() }}</dd>
      </div>
    </dl>
    <button
      type="button"
      class="pv-icon-button"
      [attr.aria-label]="'ACCOUNT_SETTINGS_VERIFICATION_EDIT_DEVICE_ARIA_LABEL' | translate"
      (click)="edit.emit()"
    >
      <span class="material-icons" aria-hidden="true">edit</span>
    </button>
    <button
      type="button"
      class="pv-icon-button"
      [attr.aria-label]="'ACCOUNT_SETTINGS_VERIFICATION_DELETE_DEVICE_ARIA_LABEL' | translate"
      (click)="delete.emit()"
    >
      <span class="material-icons" aria-hidden="true">delete</span>
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      padding: var(--pv-space-3) var(--pv-space-1);
      border-radius: var(--pv-radius-medium);
      background: var(--pv-subtle-background);
    }

    dl {
      display: flex;
      flex: 1;
      flex-wrap: wrap;
      gap: var(--pv-space-2) var(--pv-space-4);
      margin: 0 var(--pv-space-3);

      > :first-child {
        flex: auto;
      }
    }

    dt {
      font-size: var(--pv-font-caption);
    }

    dd {
      margin: 0;
      font-weight: var(--pv-weight-medium);
      overflow-wrap: anywhere;
    }

    dt,
    button {
      color: var(--pv-muted-text-color);
    }
  `,
})
export class UserMfaDeviceItemComponent {
  readonly device = input.required<MfaDevice>();
  readonly edit = output();
  readonly delete = output();

  protected readonly dateAdded = computed(() =>
    new Date(this.device().date_added).toLocaleDateString(americanOrDeviceLanguage(), { dateStyle: 'short' }),
  );
}
