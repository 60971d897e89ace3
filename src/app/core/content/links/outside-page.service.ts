import { inject, Service } from '@angular/core';
import { WindowToken } from '@core/device/browser/window.token';
import { DeviceService } from '@core/device/native/device.service';
import { NOTIFICATION_DURATION } from '@core/overlays/notifications/notification.model';
import { NotificationsService } from '@core/overlays/notifications/notifications.service';
import { FirstRenderService } from '@core/routing/first-render.service';
import { parseLink } from './safe-url';

interface Opening {
  target: '_self' | '_blank' | '_system';
  /**
   * Set to show a notification that opens the link on a tap, even if the link could immediately open in the app's own
   * tab.
   */
  needsTap?: boolean;
  /**
   * If the link opens from a notification, a tap calls this function instead of opening the same link. Set this if the
   * link may expire before the tap.
   */
  openLater?: () => void;
  /**
   * Set if the user opened the app at the URL of a direct link (a module without a page), and hasn't tapped anything.
   */
  isFromDirectLink?: boolean;
}

/** Opens all external URLs. Ignores a URL that would run a script. */
@Service()
export class OutsidePageService {
  private readonly device = inject(DeviceService);
  private readonly firstRender = inject(FirstRenderService);
  private readonly notifications = inject(NotificationsService);
  private readonly window = inject(WindowToken);

  /**
   * Opens the link. If the browser would block it, or if it would replace a page that the user has opened in the
   * meantime (`hasLeftPage`), shows a notification that opens the link on a tap. If the link may expire before the tap,
   * pass `openLater` to get a new link.
   */
  open(link: string, hasLeftPage?: boolean, openLater?: () => void): void {
    // In Safari, the link opens in the app's own tab, because Safari blocks new tabs that a tap didn't open directly.
    const target = this.device.isIos() || this.device.isSafari() ? '_self' : '_blank';
    const { userActivation } = this.window.navigator;
    // If the user hasn't tapped anything, they opened the app at the URL of a direct link. The event's first page must
    // open before the link does, so that the browser's Back button leads to that page.
    const isFromDirectLink = !userActivation.hasBeenActive;
    const show = () => {
      // Without any tap, the page can only have changed by a redirect, not because the user has left it.
      const needsTap = hasLeftPage && userActivation.hasBeenActive;
      this.show(link, { target, needsTap, openLater, isFromDirectLink });
    };
    if (isFromDirectLink) this.firstRender.settled$.subscribe(show);
    else show();
  }

  /**
   * Call this if a page opens the link automatically. Opens a new tab. `open` wouldn't do: in Safari, it uses the app's
   * own tab, so the browser's Back button would return to the page, which would open the link again. If the browser
   * doesn't allow a new tab, shows a notification that opens the link on a tap.
   */
  openInNewWindow(link: string): void {
    this.show(link, { target: '_blank', needsTap: !this.mayOpenTab() });
  }

  /** In a native build, opens the link in the system's browser or mail app. */
  openInSystem(link: string, hasLeftPage?: boolean): void {
    this.show(link, { target: '_system', needsTap: hasLeftPage });
  }

  private show(link: string, opening: Opening): void {
    const url = parseLink(link);
    if (!url) return;
    const target = this.device.isInAppBrowser() ? '_self' : opening.target;
    const isNative = this.device.isNative();
    const isPage = url.protocol.startsWith('http');
    // Browsers may block a new tab, but never a link that opens in the app's own tab.
    const needsTap = target === '_self' ? opening.needsTap : !this.mayOpenTab();
    if (isPage && !isNative && needsTap) {
      this.showLinkNotification(url.href, opening.openLater ?? (() => this.show(link, { target: opening.target })));
      return;
    }
    // The browser passes `mailto:` and `tel:` links to another app. A new tab for them would stay open and empty.
    const leavesNoPage = !isNative && !isPage;
    if (target !== '_self' && !leavesNoPage) this.window.open(url.href, target, 'noopener');
    // Until the document has loaded completely, setting `location.href` would replace the app's entry in the history.
    // Clicking a link adds a new entry.
    else if (opening.isFromDirectLink && isPage && !isNative)
      Object.assign(this.window.document.createElement('a'), { href: url.href }).click();
    else this.window.location.href = url.href;
  }

  /**
   * Whether the browser allows a new tab. Most browsers do for a few seconds after a tap, but WebKit only during the
   * `click` event.
   */
  private mayOpenTab(): boolean {
    const { event, navigator }: { event?: Event | undefined; navigator: Navigator } = this.window;
    return this.device.isWebKit() ? event?.type === 'click' : navigator.userActivation.isActive;
  }

  private showLinkNotification(link: string, open: () => void): void {
    this.notifications.createNotification({
      // Identifies the notification by its link, so that a second tap on the same link adds no second notification.
      id: `open ${link}`,
      title: 'LINK_READY',
      message: 'WIDGET_TILE_ARIA_LABEL',
      icon: 'open_in_new',
      duration: NOTIFICATION_DURATION.persist,
      onTap: open,
    });
  }
}
