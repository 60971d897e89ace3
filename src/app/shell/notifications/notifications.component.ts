import { afterNextRender, afterRenderEffect, Component, ElementRef, inject, viewChildren } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { takeFocus } from '@core/interaction/take-focus';
import type { InAppNotification } from '@core/overlays/notifications/notification.model';
import { NotificationsFacadeService } from '@core/overlays/notifications/notifications-facade.service';
import { NotificationsActions } from '@core/overlays/notifications/notifications.actions';
import { NotificationsService } from '@core/overlays/notifications/notifications.service';
import { debounceTime } from 'rxjs';
import { NotificationComponent } from './notification.component';

const CARD_DELAY_MS = 50;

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
        (handleClick)="onCardTap(card)"
      />
    }
  `,
  styleUrl: './notifications.component.scss',
  host: {
    popover: 'manual',
    'aria-live': 'polite',
    // Keeps the focus in the user's input field when a card is tapped, so that a phone's keyboard stays open.
    '(mousedown)': '$event.preventDefault()',
    '(focusin)': 'rememberFocus($event)',
    '(click)': 'isPressed = true',
  },
})
export class NotificationsComponent {
  private readonly facade = inject(NotificationsFacadeService);
  protected readonly notificationsService = inject(NotificationsService);
  /** The visible cards, slightly delayed, so that the page first shows the change that a card reports. */
  protected readonly cards = toSignal(this.facade.getNotifications().pipe(debounceTime(CARD_DELAY_MS)), {
    initialValue: [],
  });

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** Excludes cards that are still sliding out. */
  private readonly currentCards = viewChildren<unknown, ElementRef<HTMLElement>>(NotificationComponent, {
    read: ElementRef,
  });
  /** The element that had the focus before a card got it. */
  private previousElement: Element | null = null;
  protected isPressed = false;

  constructor() {
    // The browser's top layer keeps the cards above modals.
    afterNextRender(() => this.host.showPopover());
    afterRenderEffect(() => this.returnFocus(this.currentCards().map(({ nativeElement }) => nativeElement)));
  }

  protected rememberFocus({ relatedTarget }: FocusEvent): void {
    const previousElement = relatedTarget instanceof Element ? relatedTarget : null;
    if (!this.host.contains(previousElement)) this.previousElement = previousElement;
    this.isPressed = false;
  }

  /** If a card is removed while it has the focus, moves the focus back to the previous element. */
  private returnFocus(currentCards: readonly HTMLElement[]): void {
    const focused = this.host.querySelector<HTMLElement>(':scope > :focus-within');
    if (!focused || currentCards.includes(focused)) return;
    // If the card has disappeared by itself, doesn't focus a button or link, because a key press meant for the card
    // would activate it.
    const target = this.isPressed
      ? this.previousElement
      : this.previousElement?.closest(':not(a, button, ion-button, [role=button])');
    [target, document.querySelector('main')].some((target) => target && takeFocus(target));
  }

  protected onCardTap(card: InAppNotification): void {
    // Moves the focus from the user's input field to the page that the card opens.
    const page = document.querySelector('main');
    if (card.action && page) takeFocus(page);
    this.notificationsService.press(card);
    this.facade.dispatch(NotificationsActions.notificationClicked({ id: card.id }));
  }
}
