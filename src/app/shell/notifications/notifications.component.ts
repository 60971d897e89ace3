import { afterNextRender, afterRenderEffect, Component, ElementRef, inject, viewChildren } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { takeFocus } from '@core/interaction/take-focus';
import type { InAppNotification } from '@core/overlays/notifications/notification.model';
import { NotificationsFacadeService } from '@core/overlays/notifications/notifications-facade.service';
import { NotificationsActions } from '@core/overlays/notifications/notifications.actions';
import { NotificationsService } from '@core/overlays/notifications/notifications.service';
import { debounceTime } from 'rxjs';
import { NotificationComponent } from './notification.component';

const AFTER_THE_PAGE_MS = 50;

@Component({
  selector: 'pv-notifications',
  imports: [NotificationComponent],
  template: `
    @for (card of cards(); track card.id) {
      <pv-notification
        animate.enter="slide-in"
        animate.leave="slide-out"
        [notification]="card"
        (buttonPressed)="notificationsService.press($event)"
        (dismissClicked)="notificationsService.dismiss(card)"
        (handleClick)="tap(card)"
      />
    }
  `,
  styleUrl: './notifications.component.scss',
  host: {
    popover: 'manual',
    'aria-live': 'polite',
    // A tap on a card leaves the cursor in its field, and a phone's keyboard open.
    '(mousedown)': '$event.preventDefault()',
    '(focusin)': 'noteFocus($event)',
    '(click)': 'isPressed = true',
  },
})
export class NotificationsComponent {
  private readonly facade = inject(NotificationsFacadeService);
  protected readonly notificationsService = inject(NotificationsService);
  /** Cards come a little late, so that the page first shows the change that a card tells of. */
  protected readonly cards = toSignal(this.facade.getNotifications().pipe(debounceTime(AFTER_THE_PAGE_MS)), {
    initialValue: [],
  });

  private readonly stack = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** Without those that are on their way out. */
  private readonly shown = viewChildren<unknown, ElementRef<HTMLElement>>(NotificationComponent, { read: ElementRef });
  /** What had the focus before it came to the cards. */
  private before: Element | null = null;
  protected isPressed = false;

  constructor() {
    // The top layer keeps the cards above modals, wherever in the layout the stack stands.
    afterNextRender(() => this.stack.showPopover());
    afterRenderEffect(() => this.returnFocus(this.shown().map(({ nativeElement }) => nativeElement)));
  }

  protected noteFocus({ relatedTarget }: FocusEvent): void {
    const before = relatedTarget instanceof Element ? relatedTarget : null;
    if (!this.stack.contains(before)) this.before = before;
    this.isPressed = false;
  }

  /** A card that goes with the focus gives it back. */
  private returnFocus(shown: readonly HTMLElement[]): void {
    const focused = this.stack.querySelector<HTMLElement>(':scope > :focus-within');
    if (!focused || shown.includes(focused)) return;
    // The key that was meant for a card which has gone by itself must press nothing else.
    const heir = this.isPressed ? this.before : this.before?.closest(':not(a, button, ion-button, [role=button])');
    [heir, document.querySelector('main')].some((heir) => heir && takeFocus(heir));
  }

  protected tap(card: InAppNotification): void {
    // Its user goes on where it leads, and not in the field that they were in.
    const page = document.querySelector('main');
    if (card.action && page) takeFocus(page);
    this.notificationsService.press(card);
    this.facade.dispatch(NotificationsActions.notificationClicked({ id: card.id }));
  }
}
