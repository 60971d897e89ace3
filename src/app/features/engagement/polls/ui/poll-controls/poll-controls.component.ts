import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-poll-controls',
  imports: [IonButton, TranslatePipe],
  template: `
    @if (showPreviousButton()) {
      <button
        type="button"
        class="pv-icon-button"
        [attr.aria-label]="'POLL_PREV_QUESTION' | translate"
        (click)="pollPrevious.emit()"
      >
        <span class="material-icons pv-mirror" aria-hidden="true">chevron_left</span>
      </button>
    }
    <!-- Stays enabled while the answer is being sent, because a disabled button would lose the focus. -->
    <ion-button [disabled]="closed() || disabled()" (click)="pollSubmit.emit()">
      {{ label() | translate }}
    </ion-button>
    @if (showNextButton()) {
      <button
        type="button"
        class="pv-icon-button"
        [attr.aria-label]="'POLL_NEXT_QUESTION' | translate"
        (click)="pollNext.emit()"
      >
        <span class="material-icons pv-mirror" aria-hidden="true">chevron_right</span>
      </button>
    }
  `,
  styleUrl: './poll-controls.component.scss',
})
export class PollControlsComponent {
  readonly submitting = input(false);
  readonly closed = input(false);
  readonly disabled = input(false);
  readonly showNextButton = input(false);
  readonly showPreviousButton = input(false);
  readonly submitButtonText = input('SUBMIT');

  readonly pollSubmit = output();
  readonly pollNext = output();
  readonly pollPrevious = output();

  protected readonly label = computed(() => {
    if (this.closed()) return 'LIVE_POLL_CLOSED';
    return this.submitting() ? 'SENDING' : this.submitButtonText();
  });
}
