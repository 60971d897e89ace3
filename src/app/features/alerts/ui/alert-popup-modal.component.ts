import { Component, computed, inject, input, signal } from '@angular/core';
import type { AlertRecord } from '@core/api/models/alert.model';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { SurveyComponent } from '@features/engagement/surveys/ui/survey.component';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { ModalComponent } from '@shared/modal/modal.component';

@Component({
  selector: 'pv-alert-popup-modal',
  imports: [CompileHtmlDirective, ModalComponent, SurveyComponent],
  template: `
    <pv-modal
      icon="notifications_active"
      [header]="alert().title"
      [hasLiteralHeader]="true"
      [canClose]="!isSurveyMandatory() || !!surveyFailed()"
      (closeClicked)="close()"
    >
      <div class="body" tabindex="0">
        <div class="text" author="organiser" [pvCompileHtml]="alert().description_rich"></div>
        @if (alert().embedded_survey_id; as pollGroupId) {
          <pv-survey [pollGroupId]="pollGroupId" (failed)="surveyFailed.set($event)" (pollCompleted)="dismiss()" />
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

  protected readonly surveyFailed = signal<boolean | 'for good'>(false);
  /** A mandatory survey has to be completed before the alert counts as read. */
  protected readonly isSurveyMandatory = computed(
    () => this.alert().mandatory_completion && !!this.alert().embedded_survey_id,
  );

  /**
   * Closes the popup and marks the alert as read. But if a mandatory survey has failed, the alert stays unread, so that
   * the popup opens again on the next visit. If the survey no longer exists, the alert is marked as read.
   */
  protected close(): void {
    if (this.isSurveyMandatory() && this.surveyFailed() !== 'for good') this.overlay.close();
    else this.dismiss();
  }

  protected dismiss(): void {
    this.overlay.close('read');
  }
}
