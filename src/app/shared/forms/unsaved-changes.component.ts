import { Component, inject, output } from '@angular/core';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';

/** Shows that a form has unsaved changes, with a button that discards them after a confirmation. */
@Component({
  selector: 'pv-unsaved-changes',
  imports: [IonButton, TranslatePipe],
  template: `
    <span class="pv-muted">{{ 'USER_PROFILE_UNSAVED_CHANGES_CONFIRM_TITLE' | translate }}</span>
    <ion-button fill="clear" size="small" (click)="confirmDiscard()">{{ 'DRAFT_DISCARD' | translate }}</ion-button>
  `,
  styles: ':host { display: flex; flex-wrap: wrap; align-items: center; justify-content: space-between; }',
})
export class UnsavedChangesComponent {
  private readonly dialogs = inject(DialogService);

  readonly discard = output();

  protected confirmDiscard(): void {
    this.dialogs.showConfirm({ title: 'DRAFT_DISCARD' }).subscribe(() => this.discard.emit());
  }
}
