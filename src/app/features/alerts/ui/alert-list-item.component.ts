import { Component, computed, input, output } from '@angular/core';
import type { AlertRecord, NotificationRecord } from '@core/api/models/alert.model';
import { AlertTypeEnum } from '@core/api/models/api-models';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { DateRelativePipe } from '@shared/pipes/date-relative.pipe';
import { AlertSurveyContainerComponent } from './alert-survey-container.component';

/** The card of an organiser's alert. Project the card's buttons into it. */
@Component({
  selector: 'pv-alert-list-item',
  imports: [AlertSurveyContainerComponent, CompileHtmlDirective, DateRelativePipe, IonButton, TranslatePipe],
  template: `
    @let record = alert();
    <div class="header" role="group" [attr.aria-label]="'ALERTS_ARIA_LABEL_ITEM' | translate">
      <div>
        <h2>{{ record.title }}</h2>
        <time [attr.datetime]="record.start">{{ record.start | dateRelative }}</time>
      </div>
      <ng-content />
    </div>
    <div
      class="body"
      author="organiser"
      [pvCompileHtml]="record.description_rich || record.description || record.description_short"
    ></div>
    @if (record.alert_type === types.Popup && record.embedded_survey_id) {
      <pv-alert-survey-container [pollGroupId]="record.embedded_survey_id" />
    }
    @if (record.alert_type === types.Persistent && record.deeplink_url) {
      <ion-button (click)="linkPressed.emit()">{{ record.cta_button_text }}</ion-button>
    }
  `,
  styles: `
    @use './inbox-card';

    ion-button {
      align-self: start;
      margin-block-start: var(--pv-space-1);
    }
  `,
  host: { class: 'pv-card', '[class.unread]': 'isUnread()' },
})
export class AlertListItemComponent {
  readonly alert = input.required<AlertRecord>();
  readonly notification = input.required<NotificationRecord>();
  readonly linkPressed = output();

  protected readonly types = AlertTypeEnum;
  protected readonly isUnread = computed(() => !this.notification().read && !this.notification().archived);
}
