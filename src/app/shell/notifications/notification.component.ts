import { Component, computed, input, output } from '@angular/core';
import type { InAppNotification, NotificationButtonContent } from '@core/overlays/notifications/notification.model';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-notification',
  imports: [TranslatePipe],
  templateUrl: './notification.component.html',
  styleUrl: './notification.component.scss',
  host: { '[class]': 'notification().theme' },
})
export class NotificationComponent {
  readonly notification = input.required<InAppNotification>();
  readonly buttonPressed = output<NotificationButtonContent>();
  readonly dismissClicked = output();
  readonly handleClick = output();

  protected readonly lines = computed(() => [this.notification().message ?? []].flat());

  protected press(button: NotificationButtonContent): void {
    this.buttonPressed.emit(button);
    this.handleClick.emit();
  }
}
