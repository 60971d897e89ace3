import { Component, inject, output } from '@angular/core';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';

/** Says that a form holds what is not saved, and offers to take back what is. */
@Component({
  selector: 'pv-unsaved-changes',
  imports: [IonButton, TranslatePipe],
  template: `
    <span class="pv-muted">{{ 'USER_PROFILE_UNSAVED_CHANGES_CONFIRM_TITLE' | translate }}</span>
    <ion-button fill="clear" size="small" (click)="ask()">{{ 'DRAFT_DISCARD' | translate }}</ion-button>
  `,
  styles: ':host { display: flex; flex-wrap: wrap; align-items: center; justify-content: space-between; }',
})
export class UnsavedChangesComponent {
  private readonly dialogs = inject(DialogService);

  readonly discard = output();

  protected ask(): void {
    this.dialogs.showConfirm({ title: 'DRAFT_DISCARD' }).subscribe(() => this.discard.emit());
  }
}
