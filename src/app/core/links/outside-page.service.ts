import { inject, Service } from '@angular/core';
import { DeviceService } from '../native/device.service';
import { WindowToken } from '../window/window.token';
import { parseLink } from './safe-url';

/** The only place where an address reaches the browser. One that would run script is dropped. */
@Service()
export class OutsidePageService {
  private readonly device = inject(DeviceService);
  private readonly window = inject(WindowToken);

  open(link: string): void {
    const url = parseLink(link);
    if (!url) return;
    // Safari blocks a new tab that is not the immediate result of a tap.
    if (this.device.isIos() || this.device.isSafari()) this.window.location.href = url.href;
    else this.window.open(url.href, '_blank', 'noopener');
  }

  /** On Safari too, for a page that would send the user straight out again on their way back. */
  openInNewWindow(link: string): void {
    const url = parseLink(link);
    if (url) this.window.open(url.href, '_blank', 'noopener');
  }

  /** In a native build the system's browser or mail application takes it. */
  openInSystem(link: string): void {
    const url = parseLink(link);
    if (url) this.window.open(url.href, '_system', 'noopener');
  }
}
