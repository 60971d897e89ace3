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
const WINDOW_NAME = '_system';
const WINDOW_WIDTH = 600;
const WINDOW_HEIGHT = 700;

/** Opens calls in a separate window, and closes it if a call fails. */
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
    // If the login session ends while a call is being set up, closes the call's blank window, which would stay empty.
    inject(AuthenticationFacadeService)
      .loginEnded$.pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (this.isBlank) this.closeWindow();
      });
  }

  /**
   * Opens a blank window for the call. Call this in the tap's handler, before any request, or the browser blocks the
   * window. Does nothing in a native build, where the system opens the call's URL. Also does nothing in another app's
   * built-in browser, which might have only one window. The call then opens in that window.
   */
  openNewWindow(): void {
    if (this.device.isNative() || this.device.isInAppBrowser()) return;
    const { innerHeight, innerWidth, screenTop, screenLeft } = this.window;
    const place = `top=${innerHeight - WINDOW_HEIGHT + screenTop + 50},left=${innerWidth - WINDOW_WIDTH + screenLeft}`;
    const previousTab = this.windowTab;
    const isInCall = previousTab?.closed === false && !this.isBlank;
    // An empty URL keeps a running call open until the next call is ready.
    this.windowTab = this.window.open(
      isInCall ? '' : 'about:blank',
      WINDOW_NAME,
      `width=${WINDOW_WIDTH},height=${WINDOW_HEIGHT},${place}`,
    );
    // A browser that no longer finds the window by its name opens a new window, which is blank.
    this.isBlank = !isInCall || this.windowTab !== previousTab;
    // `open` has made the app the window's opener again. Without `shieldApp`, the call's page could access the app.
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

  /**
   * Closes the window if it is still blank. Returns `true` if no window closes, because there is no window, or because
   * the window shows an earlier call.
   */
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

  /** Emits only if the user confirms. */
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
   * Prevents the call's page from accessing the app through `opener`. Without any opener, the next call couldn't reuse
   * the window, so a hidden iframe becomes the opener. If the browser doesn't allow that, the blank window loses its
   * opener, and the next call opens a new window.
   */
  private shieldApp(tab: Window): void {
    // If the user has closed the window, the iframe would open a new one.
    if (!tab.closed) this.getSubstituteOpener().contentWindow?.open('', WINDOW_NAME);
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
