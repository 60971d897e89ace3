import { Component, computed, inject, input } from '@angular/core';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { outcomeOf, pointsScored } from '../../data/code-submission';
import type { CodeSubmissionResult } from '../../data/gamification.model';
import { GamificationModalTemplateComponent } from '../gamification-modal-template/gamification-modal-template.component';

export const CodeResponseActionEnum = { Continue: 'continue', TryAgain: 'tryAgain' } as const;

type CodeResponseAction = (typeof CodeResponseActionEnum)[keyof typeof CodeResponseActionEnum];

/**
 * Shows the result of a code that the user entered for the whole module, not for a particular challenge: whether the
 * code was right, and how many points it scored.
 */
@Component({
  selector: 'pv-code-response-modal',
  imports: [GamificationModalTemplateComponent, IonButton, TranslatePipe],
  templateUrl: './code-response-modal.component.html',
  styleUrl: './code-response-modal.component.scss',
})
export class CodeResponseModalComponent {
  readonly overlay = inject<OverlayRef<CodeResponseAction>>(OverlayRef);
  readonly response = input.required<CodeSubmissionResult>();

  protected readonly actions = CodeResponseActionEnum;
  protected readonly isCorrect = computed(() => outcomeOf(this.response()) === 'correct');
  protected readonly pointsScored = computed(() => pointsScored(this.response()));
}
