import { Component, inject, input } from '@angular/core';
import { OverlayRef } from '@core/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ModalComponent } from '@shared/modal/modal.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import type { BusinessCardRequest } from '../../data/business-card.model';

@Component({
  selector: 'pv-user-business-cards-notes-modal',
  imports: [IonButton, ModalComponent, PersonNameComponent, TranslatePipe],
  template: `
    <pv-modal icon="sticky_note_2" header="USER_BUSINESS_CARDS_NOTES_MODAL_TITLE" (closeClicked)="overlay.close()">
      <div class="body">
        <label class="pv-field">
          <span>
            {{ 'USER_BUSINESS_CARDS_NOTES_MODAL_NOTES_LABEL' | translate }}
            <pv-person-name [person]="contact().card.profile" />
          </span>
          <textarea
            #notes
            class="pv-input"
            [placeholder]="'USER_BUSINESS_CARDS_NOTES_MODAL_NOTES_PLACEHOLDER' | translate"
            [value]="contact().notes"
            (input)="keep()(notes.value)"
          ></textarea>
        </label>
      </div>
      <div class="footer">
        <ion-button color="accent" expand="block" (click)="overlay.close({ notes: notes.value })">
          {{ 'USER_BUSINESS_CARDS_NOTES_MODAL_SAVE_BUTTON' | translate }}
        </ion-button>
      </div>
    </pv-modal>
  `,
  styles: `
    @use 'business-card' as card;
    @include card.writing-modal;
  `,
})
export class UserBusinessCardsNotesModalComponent {
  readonly contact = input.required<BusinessCardRequest>();
  /** Is told what is typed, so that it outlives a dialog that closes in any other way than by saving. */
  readonly keep = input.required<(notes: string) => void>();
  readonly overlay = inject<OverlayRef<{ notes: string }>>(OverlayRef);
}
