import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';

/** A heading with an optional hint and an optional button. `heading`, `hint` and `action` are translation keys. */
@Component({
  selector: 'pv-setting-row',
  imports: [BusyDirective, IonButton, TranslatePipe],
  template: `
    <div class="texts">
      <h2 [id]="heading()">{{ heading() | translate }}</h2>
      @if (hint(); as hint) {
        <p class="pv-muted">{{ hint | translate }}</p>
      }
    </div>
    @if (action(); as action) {
      <ion-button fill="outline" [color]="color()" [pvBusy]="busy()" (click)="actionClicked.emit()">
        <span slot="start" class="material-icons" aria-hidden="true">{{ icon() }}</span>
        {{ action | translate }}
      </ion-button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--pv-space-3) var(--pv-space-6);
    }

    .texts {
      flex: 1 1 280px;
    }

    h2 {
      font-size: var(--pv-font-body);
    }

    p {
      margin-block-start: var(--pv-space-1);
    }

    ion-button {
      min-inline-size: 140px;
    }
  `,
  host: { role: 'group', '[attr.aria-labelledby]': 'heading()' },
})
export class SettingRowComponent {
  readonly heading = input.required<string>();
  readonly hint = input<string>();
  readonly action = input<string>();
  readonly icon = input<string>();
  readonly color = input<'primary' | 'danger'>('primary');
  readonly busy = input(false);
  readonly actionClicked = output();
}
