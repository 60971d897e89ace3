import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { LiveValueDirective } from '@shared/forms/live-value.directive';
import { UnsavedChangesComponent } from '@shared/forms/unsaved-changes.component';
import { ModalComponent } from '@shared/modal/modal.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import type { BusinessCardRequest } from '../../data/business-card.model';
import { injectContactDrafts, notesContentOf, type ContactNotes } from '../data/contact-drafts';
import { UserBusinessCardsFacadeService } from '../data/user-business-cards-facade.service';

@Component({
  selector: 'pv-user-business-cards-notes-modal',
  imports: [IonButton, LiveValueDirective, ModalComponent, PersonNameComponent, TranslatePipe, UnsavedChangesComponent],
  template: `
    <pv-modal icon="sticky_note_2" header="USER_BUSINESS_CARDS_NOTES_MODAL_TITLE" (closeClicked)="overlay.close()">
      <div class="body">
        @if (contact().message; as message) {
          <div class="pv-field">
            <span>{{ 'BUSINESS_CARDS_EXCHANGE_MODAL_MESSAGE_LABEL' | translate }}</span>
            <p class="message" dir="auto">{{ message }}</p>
          </div>
        }
        <label class="pv-field">
          <span>
            {{ 'USER_BUSINESS_CARDS_NOTES_MODAL_NOTES_LABEL' | translate }}
            <pv-person-name [person]="contact().card.profile" />
          </span>
          <textarea
            #notes
            class="pv-input"
            dir="auto"
            [placeholder]="'USER_BUSINESS_CARDS_NOTES_MODAL_NOTES_PLACEHOLDER' | translate"
            [pvLiveValue]="visibleText()"
            (input)="drafts.set(contact().id, { notes: notes.value }, storedNotes())"
          ></textarea>
        </label>
        @if (isUnsaved()) {
          <pv-unsaved-changes (discard)="drafts.delete(contact().id)" />
        }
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

    // The box with the contact's message keeps its own height, so that the notes get the modal's remaining height.
    div.pv-field {
      flex: none;
    }

    .message {
      padding: var(--pv-space-3);
      border-radius: var(--pv-radius-small);
      background: var(--pv-subtle-background);
      font-weight: normal;
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
  `,
})
export class UserBusinessCardsNotesModalComponent {
  /** The contact as it was when the notes were opened. */
  readonly contact = input.required<BusinessCardRequest>();
  readonly overlay = inject<OverlayRef<ContactNotes>>(OverlayRef);

  protected readonly drafts = injectContactDrafts();
  private readonly selectedContact = toSignal(inject(UserBusinessCardsFacadeService).getContactsSelected());
  protected readonly storedNotes = computed(() => {
    const selected = this.selectedContact();
    return notesContentOf(selected?.id === this.contact().id ? selected : this.contact());
  });

  protected readonly visibleText = computed(
    () => this.drafts.get(this.contact().id)?.notes ?? this.storedNotes().notes,
  );
  protected readonly isUnsaved = computed(() => this.visibleText() !== this.storedNotes().notes);
}
