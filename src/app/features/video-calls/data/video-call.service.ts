import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { NamedPerson } from '@core/api/models/realtime.model';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { httpUrl } from '@core/content/links/safe-url';
import { WindowToken } from '@core/device/browser/window.token';
import { DeviceService } from '@core/device/native/device.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { fullName } from '@core/people/full-name';

/** The name of the window that all calls share. The next call replaces the previous one. */
const NAME = '_system';
const WIDTH = 600;
const HEIGHT = 700;

/** The window in which a call takes place. */
@Service()
export class VideoCallService {
  private readonly device = inject(DeviceService);
  private readonly dialogs = inject(DialogService);
  private readonly toastService = inject(ToastService);
  private readonly window = inject(WindowToken);
  private windowTab: Window | null = null;
  private isBlank = false;
  private substituteOpener?: HTMLIFrameElement;

  constructor() {
    // If the login ends while a call is being made, nothing will fill its blank window any more, so it is closed.
    inject(AuthenticationFacadeService)
      .loginEnded$.pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (this.isBlank) this.closeWindow();
      });
  }

  /**
   * Call it inside the user's tap, before any request: later, the browser would block the window. A native build has
   * only one, and hands the call's address to the system. A browser within another app may have only one, too, and
   * would empty it if asked for another. So the call takes the app's place there.
   */
  openNewWindow(): void {
    if (this.device.isNative() || this.device.isInAppBrowser()) return;
    const { innerHeight, innerWidth, screenTop, screenLeft } = this.window;
    const place = `top=${innerHeight - HEIGHT + screenTop + 50},left=${innerWidth - WIDTH + screenLeft}`;
    const earlier = this.windowTab;
    const isInCall = earlier?.closed === false && !this.isBlank;
    // Without an address, a call that is under way goes on until the next one is there.
    this.windowTab = this.window.open(isInCall ? '' : 'about:blank', NAME, `width=${WIDTH},height=${HEIGHT},${place}`);
    // A browser that no longer knows the window by its name opens another.
    this.isBlank = !isInCall || this.windowTab !== earlier;
    // Asking for the window has made the app its opener again.
    if (this.windowTab && !this.isBlank) this.shieldApp(this.windowTab);
  }

  /** Opens the call in the call window, or in the app's own window if there is none. */
  setUrl(url: string): void {
    const address = httpUrl(url);
    if (!address) {
      this.closeWindow();
      this.toastService.error();
      return;
    }
    if (this.windowTab && this.isBlank) this.shieldApp(this.windowTab);
    this.isBlank = false;
    (this.windowTab ?? this.window).location.href = address;
  }

  /** Returns `true` if the user sees no window close: there is none, or it shows an earlier call. */
  closeWindow(): boolean {
    if (this.isBlank) this.windowTab?.close();
    return !this.windowTab || (!this.isBlank && !this.windowTab.closed);
  }

  showCallerUnavailableDialog({ first_name }: NamedPerson): void {
    this.dialogs
      .showMessage({
        title: 'VIDEO_CALL_UNAVAILABLE_DIALOG_HEADER',
        message: 'VIDEO_CALL_UNAVAILABLE_DIALOG_MESSAGE',
        translateParams: { name: first_name },
        confirmText: 'VIDEO_CALL_UNAVAILABLE_DIALOG_CLOSE',
      })
      .subscribe();
  }

  /** Emits when the user says yes. */
  showBlockCallerDialog(caller: NamedPerson) {
    return this.dialogs.showConfirm({
      title: 'VIDEO_CALL_BLOCK_DIALOG_HEADER',
      message: 'VIDEO_CALL_BLOCK_DIALOG_PREVENT',
      translateParams: { name: fullName(caller) },
      cancelText: 'VIDEO_CALL_BLOCK_DIALOG_NO',
      confirmText: 'VIDEO_CALL_BLOCK_DIALOG_YES',
      backdropDismiss: false,
    });
  }

  /**
   * Keeps the call's page from reaching the app through `opener`. Without any opener, the window could not be used for
   * the next call. So an empty frame takes the app's place, in browsers that allow it. In others, the window loses its
   * opener while it is still blank, and is not found again.
   */
  private shieldApp(tab: Window): void {
    // If the user has closed the window, the frame would open another one.
    if (!tab.closed) this.getSubstituteOpener().contentWindow?.open('', NAME);
    if (tab.opener === this.window) tab.opener = null;
  }

  private getSubstituteOpener(): HTMLIFrameElement {
    if (!this.substituteOpener) {
      const { document } = this.window;
      this.substituteOpener = document.createElement('iframe');
      this.substituteOpener.hidden = true;
      document.body.append(this.substituteOpener);
    }
    return this.substituteOpener;
  }
}
