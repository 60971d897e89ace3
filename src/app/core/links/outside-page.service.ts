import { inject, Service } from '@angular/core';
import { DeviceService } from '../native/device.service';
import { NOTIFICATION_DURATION } from '../notifications/notification.model';
import { NotificationsService } from '../notifications/notifications.service';
import { WindowToken } from '../window/window.token';
import { parseLink } from './safe-url';

/** The only place where an address reaches the browser. One that would run script is dropped. */
@Service()
export class OutsidePageService {
  private readonly device = inject(DeviceService);
  private readonly notifications = inject(NotificationsService);
  private readonly window = inject(WindowToken);

  /** `openLater` is for a link that does not last until somebody taps its card. */
  open(link: string, openLater?: () => void): void {
    // Safari blocks a new tab that is not the immediate result of a tap.
    this.show(link, this.device.isIos() || this.device.isSafari() ? '_self' : '_blank', openLater);
  }

  /** On Safari too, for a page that would send the user straight out again on their way back. */
  openInNewWindow(link: string): void {
    this.show(link, '_blank');
  }

  /** In a native build the system's browser or mail application takes it. */
  openInSystem(link: string): void {
    this.show(link, '_system');
  }

  private show(link: string, target: '_self' | '_blank' | '_system', openLater = () => this.show(link, target)): void {
    const url = parseLink(link);
    if (!url) return;
    const isNative = this.device.isNative();
    const isPage = url.protocol.startsWith('http');
    if (isPage && !isNative && !this.window.navigator.userActivation.isActive) {
      this.offer(openLater);
      return;
    }
    // The browser hands mail and calls to another application, and a tab opened for them would stay behind, empty.
    const leavesNoPage = !isNative && !isPage;
    if (target === '_self' || leavesNoPage) this.window.location.href = url.href;
    else this.window.open(url.href, target, 'noopener');
  }

  /**
   * A few seconds after a tap, the browser no longer lets the app open a page, and whoever has gone on meanwhile should
   * not be taken away. So what comes late, or without a tap, waits on a card for one.
   */
  private offer(open: () => void): void {
    this.notifications.createNotification({
      title: 'LINK_READY',
      message: 'WIDGET_TILE_ARIA_LABEL',
      icon: 'open_in_new',
      duration: NOTIFICATION_DURATION.persist,
      onTap: open,
    });
  }
}
