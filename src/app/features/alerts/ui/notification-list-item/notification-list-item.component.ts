import { Component, computed, input, output } from '@angular/core';
import type { NotificationRecord } from '@core/api/models/alert.model';
import { convertHtmlNotificationToObject } from '@core/overlays/notifications/notification-text';
import { TranslatePipe } from '@ngx-translate/core';
import { DateRelativePipe } from '@shared/pipes/date-relative.pipe';

/** The card of a notification that isn't an alert. Project the card's buttons into it. */
@Component({
  selector: 'pv-notification-list-item',
  imports: [DateRelativePipe, TranslatePipe],
  template: `
    <div class="header">
      <div>
        @if (text().title; as title) {
          <h2>{{ title }}</h2>
        }
      </div>
      <ng-content />
    </div>
    @for (line of text().message; track $index) {
      <p class="body">{{ line }}</p>
    }
    <time [attr.datetime]="notification().created">{{ notification().created | dateRelative }}</time>
    <button type="button" (click)="actionClicked.emit()">{{ 'ALERTS_NOTIFICATION_VIEW' | translate }}</button>
  `,
  styleUrl: './notification-list-item.component.scss',
  host: { class: 'pv-card', '[class.unread]': '!notification().read' },
})
export class NotificationListItemComponent {
  readonly notification = input.required<NotificationRecord>();
  readonly actionClicked = output();

  protected readonly text = computed(() => convertHtmlNotificationToObject(this.notification().message));
}
