import { inject, Service } from '@angular/core';
import { FirstPageService } from '../loading/first-page.service';
import { DeviceService } from '../native/device.service';
import { NOTIFICATION_DURATION } from '../notifications/notification.model';
import { NotificationsService } from '../notifications/notifications.service';
import { WindowToken } from '../window/window.token';
import { parseLink } from './safe-url';

/** Every address that the browser opens goes through here. One that would run script is dropped. */
@Service()
export class OutsidePageService {
  private readonly device = inject(DeviceService);
  private readonly firstPage = inject(FirstPageService);
  private readonly notifications = inject(NotificationsService);
  private readonly window = inject(WindowToken);

  /**
   * The server may have taken a while to give the link. `hasGoneOn` says that the user has left the page on which they
   * asked for it. A link that comes too late to open by itself waits on a card. If it will have expired by the time
   * that the card is tapped, give `openLater`, which the tap then calls instead.
   */
  open(link: string, hasGoneOn?: boolean, openLater?: () => void): void {
    // Safari blocks a new tab that is not the immediate result of a tap.
    const target = this.device.isIos() || this.device.isSafari() ? '_self' : '_blank';
    const { userActivation } = this.window.navigator;
    if (userActivation.hasBeenActive) this.show(link, target, hasGoneOn, openLater);
    // A direct link's own address has led here, and on to the event's first page, which must be there for the way back.
    // A tap there, as on the cookie banner, keeps nobody from what was at hand when they came.
    else
      this.firstPage.settled$.subscribe(() =>
        this.show(link, target, hasGoneOn && userActivation.hasBeenActive, openLater, true),
      );
  }

  /**
   * On Safari too, for a page that would send the user straight out again on their way back. Where it takes the app's place
   * all the same, only a tap leads there.
   */
  openInNewWindow(link: string): void {
    this.show(link, '_blank', !this.mayOpenTab());
  }

  /** In a native build the system's browser or mail application takes it. */
  openInSystem(link: string, hasGoneOn?: boolean): void {
    this.show(link, '_system', hasGoneOn);
  }

  private show(
    link: string,
    wanted: '_self' | '_blank' | '_system',
    hasGoneOn = false,
    openLater = () => this.show(link, wanted),
    isByAddress = false,
  ): void {
    const url = parseLink(link);
    if (!url) return;
    const target = this.device.isWithinOtherApp() ? '_self' : wanted;
    const isNative = this.device.isNative();
    const isPage = url.protocol.startsWith('http');
    // Browsers may block a new tab, but never a page that takes the app's place.
    const needsTap = target === '_self' ? hasGoneOn : !this.mayOpenTab();
    if (isPage && !isNative && needsTap) {
      this.offer(url.href, openLater);
      return;
    }
    // The browser hands mail and calls to another application, and a tab opened for them would stay behind, empty.
    const leavesNoPage = !isNative && !isPage;
    if (target !== '_self' && !leavesNoPage) this.window.open(url.href, target, 'noopener');
    // Until all of the app's document has loaded, even its fonts, the next page takes its place in the history, unless a
    // link or a tap leads there.
    else if (isByAddress && isPage && !isNative)
      Object.assign(this.window.document.createElement('a'), { href: url.href }).click();
    else this.window.location.href = url.href;
  }

  /** For some seconds after a tap, or in Safari's engine only while it handles the tap, and not once an answer has come. */
  private mayOpenTab(): boolean {
    const { event, navigator }: { event?: Event | undefined; navigator: Navigator } = this.window;
    return this.device.hasSafarisEngine() ? event?.type === 'click' : navigator.userActivation.isActive;
  }

  /**
   * A few seconds after a tap, the browser no longer lets the app open a tab, and nobody should lose the page to which
   * they have gone on meanwhile. So what comes late, or without a tap, waits on a card for one.
   */
  private offer(link: string, open: () => void): void {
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
