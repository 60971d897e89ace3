import { Component, computed, inject, input, signal } from '@angular/core';
import type { AlertRecord } from '@core/alerts/alert.model';
import { OverlayRef } from '@core/dialogs/overlay-ref';
import { SurveyComponent } from '@features/engagement/surveys/ui/survey/survey.component';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { ModalComponent } from '@shared/modal/modal.component';

@Component({
  selector: 'pv-alert-popup-modal',
  imports: [CompileHtmlDirective, ModalComponent, SurveyComponent],
  template: `
    <pv-modal
      icon="notifications_active"
      [header]="alert().title"
      [isWritten]="true"
      [canClose]="canClose()"
      (closeClicked)="dismiss()"
    >
      <div class="body" tabindex="0">
        <div class="text" author="organiser" [pvCompileHtml]="alert().description_rich"></div>
        @if (alert().embedded_survey_id; as pollGroupId) {
          <pv-survey [pollGroupId]="pollGroupId" (failed)="surveyFailed.set(true)" (pollCompleted)="dismiss()" />
        }
      </div>
    </pv-modal>
  `,
  styles: `
    .body {
      overflow: auto;
      outline-offset: -2px;
      scrollbar-width: thin;
    }

    .text {
      padding: 0 var(--pv-space-5) var(--pv-space-5);
    }

    pv-survey {
      background: var(--pv-background-color);
    }
  `,
})
export class AlertPopupModalComponent {
  readonly overlay = inject<OverlayRef<'read'>>(OverlayRef);
  readonly alert = input.required<AlertRecord>();

  protected readonly surveyFailed = signal(false);
  /** A mandatory survey has to be completed first, unless that fails or takes too long. */
  protected readonly canClose = computed(() => {
    const { mandatory_completion, embedded_survey_id } = this.alert();
    return !mandatory_completion || !embedded_survey_id || this.surveyFailed();
  });

  protected dismiss(): void {
    this.overlay.close('read');
  }
}
