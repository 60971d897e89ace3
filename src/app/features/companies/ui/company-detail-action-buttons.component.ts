import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ActionPopoverService } from '@shared/action-popover/action-popover.service';
import { BusyDirective } from '@shared/directives/busy.directive';
import type { CompanyActionButton, CompanyActionButtonEnum } from '../data/company-action-buttons';

@Component({
  selector: 'pv-company-detail-action-buttons',
  imports: [BusyDirective, IonButton, TranslatePipe],
  template: `
    @for (button of actionButtons(); track button.type) {
      <ion-button
        [class.awaited]="button.isPlaceholder"
        [pvBusy]="busyButtons().includes(button.type)"
        (click)="press(button, $event)"
      >
        <span slot="start" class="material-icons" aria-hidden="true">{{ button.icon }}</span>
        {{ button.text | translate }}
      </ion-button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: var(--pv-space-2);
    }

    ion-button {
      flex: 1 1 auto;
      margin: 0;
    }

    .awaited {
      visibility: hidden;
    }
  `,
})
export class CompanyDetailActionButtonsComponent {
  private readonly popovers = inject(ActionPopoverService);

  readonly actionButtons = input.required<readonly CompanyActionButton[]>();
  readonly busyButtons = input<readonly CompanyActionButtonEnum[]>([]);
  readonly action = output<CompanyActionButtonEnum>();

  protected press({ type, popover }: CompanyActionButton, event: Event): void {
    if (popover) this.popovers.display(popover.type, popover.content, event);
    else this.action.emit(type);
  }
}
