import { Component, input, signal } from '@angular/core';
import { SurveyComponent } from '@features/engagement/surveys/ui/survey.component';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';

/** A button that loads and shows the alert's survey. */
@Component({
  selector: 'pv-alert-survey-container',
  imports: [IonButton, SurveyComponent, TranslatePipe],
  template: `
    @if (loadSurvey()) {
      <pv-survey class="pv-fade-in" [pollGroupId]="pollGroupId()" [showCompleteButton]="false" />
    } @else {
      <div class="offer pv-fade-in">
        <p>{{ 'ALERTS_SURVEY_ATTACHED' | translate }}</p>
        <ion-button fill="outline" (click)="loadSurvey.set(true)">{{
          'ALERTS_SURVEY_LOAD_BUTTON' | translate
        }}</ion-button>
      </div>
    }
  `,
  styles: `
    :host {
      margin-block-start: var(--pv-space-1);
    }

    pv-survey {
      --pv-survey-padding: var(--pv-space-2);

      border-radius: var(--pv-radius-large);
      background: var(--pv-background-color);
    }

    .offer {
      display: grid;
      justify-items: center;
      gap: var(--pv-space-3);
      max-inline-size: 500px;
      margin-inline: auto;
      padding: var(--pv-space-4);
      border: 1px solid var(--pv-divider-color);
      border-radius: var(--pv-radius-medium);
      font-size: var(--pv-font-small);
      text-align: center;
    }
  `,
})
export class AlertSurveyContainerComponent {
  readonly pollGroupId = input.required<number>();

  protected readonly loadSurvey = signal(false);
}
