import { inject, Service } from '@angular/core';
import { WindowToken } from '@core/device/browser/window.token';
import { DeviceService } from '@core/device/native/device.service';
import { NOTIFICATION_DURATION } from '@core/overlays/notifications/notification.model';
import { NotificationsService } from '@core/overlays/notifications/notifications.service';
import { FirstRenderService } from '@core/routing/first-render.service';
import { parseLink } from './safe-url';

interface Opening {
  target: '_self' | '_blank' | '_system';
  /** Whether a page that replaces the app has to wait for a tap. */
  needsTap?: boolean;
  /** Called by that tap instead, if the link may have expired by then. */
  openLater?: () => void;
  /** Whether the URL of a direct link led here, not a tap. */
  isFromDirectLink?: boolean;
}

/** Every address that the browser opens goes through here. One that would run script is dropped. */
@Service()
export class OutsidePageService {
  private readonly device = inject(DeviceService);
  private readonly firstRender = inject(FirstRenderService);
  private readonly notifications = inject(NotificationsService);
  private readonly window = inject(WindowToken);

  /**
   * The server may have taken a while to give the link. `hasGoneOn` says that the user has left the page on which they
   * asked for it. A link that comes too late to open by itself waits on a card. If it will have expired by the time
   * that the card is tapped, give `openLater`, which the tap then calls instead.
   */
  open(link: string, hasLeftPage?: boolean, openLater?: () => void): void {
    // Safari blocks a new tab that is not the immediate result of a tap.
    const target = this.device.isIos() || this.device.isSafari() ? '_self' : '_blank';
    const { userActivation } = this.window.navigator;
    // Without a tap, the URL of a direct link has led here, and on to the event's first page, which Back needs.
    const isFromDirectLink = !userActivation.hasBeenActive;
    const show = () => {
      // A tap on that page, as on the cookie banner, does not hold back a link that needed no request.
      const needsTap = hasLeftPage && userActivation.hasBeenActive;
      this.show(link, { target, needsTap, openLater, isFromDirectLink });
    };
    if (isFromDirectLink) this.firstRender.settled$.subscribe(show);
    else show();
  }

  /**
   * On Safari too, for a page that would send the user straight out again on their way back. Where it takes the app's
   * place all the same, only a tap leads there.
   */
  openInNewWindow(link: string): void {
    this.show(link, { target: '_blank', needsTap: !this.mayOpenTab() });
  }

  /** In a native build the system's browser or mail application takes it. */
  openInSystem(link: string, hasLeftPage?: boolean): void {
    this.show(link, { target: '_system', needsTap: hasLeftPage });
  }

  private show(link: string, opening: Opening): void {
    const url = parseLink(link);
    if (!url) return;
    const target = this.device.isInAppBrowser() ? '_self' : opening.target;
    const isNative = this.device.isNative();
    const isPage = url.protocol.startsWith('http');
    // Browsers may block a new tab, but never a page that takes the app's place.
    const needsTap = target === '_self' ? opening.needsTap : !this.mayOpenTab();
    if (isPage && !isNative && needsTap) {
      this.showLinkCard(url.href, opening.openLater ?? (() => this.show(link, { target: opening.target })));
      return;
    }
    // The browser hands mail and calls to another application, and a tab opened for them would stay behind, empty.
    const leavesNoPage = !isNative && !isPage;
    if (target !== '_self' && !leavesNoPage) this.window.open(url.href, target, 'noopener');
    // Until all of the app's document has loaded, even its fonts, the next page takes its place in the history, unless
    // a link or a tap leads there.
    else if (opening.isFromDirectLink && isPage && !isNative)
      Object.assign(this.window.document.createElement('a'), { href: url.href }).click();
    else this.window.location.href = url.href;
  }

  /**
   * For some seconds after a tap, or in Safari's engine only while it handles the tap, and not once an answer has come.
   */
  private mayOpenTab(): boolean {
    const { event, navigator }: { event?: Event | undefined; navigator: Navigator } = this.window;
    return this.device.isWebKit() ? event?.type === 'click' : navigator.userActivation.isActive;
  }

  /**
   * A few seconds after a tap, the browser no longer lets the app open a tab, and nobody should lose the page to which
   * they have gone on meanwhile. So what comes late, or without a tap, waits on a card for one.
   */
  private showLinkCard(link: string, open: () => void): void {
    this.notifications.createNotification({
      // Whoever taps again before the card has come gets no second one.
      id: `open ${link}`,
      title: 'LINK_READY',
      message: 'WIDGET_TILE_ARIA_LABEL',
      icon: 'open_in_new',
      duration: NOTIFICATION_DURATION.persist,
      onTap: open,
    });
  }
}
