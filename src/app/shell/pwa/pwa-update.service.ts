import { DOCUMENT, inject, Service } from '@angular/core';
import { SwUpdate } from '@angular/service-worker';
import { ToastService } from '@core/notifications/toast.service';
import { TranslateService } from '@ngx-translate/core';
import { filter, type Subscription } from 'rxjs';
import { VERSION_READY } from './pwa.wire';

/** Offers a reload once the service worker has downloaded a new build. */
@Service()
export class PwaUpdateService {
  private readonly document = inject(DOCUMENT);
  private readonly toast = inject(ToastService);
  private readonly translate = inject(TranslateService);
  private readonly updates = inject(SwUpdate);
  private subscription?: Subscription;

  listenForUpdates(): void {
    if (!this.updates.isEnabled) return;
    this.stopListeningForUpdates();
    this.subscription = this.updates.versionUpdates
      .pipe(filter(({ type }) => type === VERSION_READY))
      .subscribe(() => this.showAppUpdatePopup());
  }

  stopListeningForUpdates(): void {
    this.subscription?.unsubscribe();
  }

  private showAppUpdatePopup(): void {
    const text = this.translate.instant('PWA_UPDATE_TOAST_ACTION') as string;
    this.toast.notify('PWA_UPDATE_TOAST_MESSAGE', {
      title: 'PWA_UPDATE_TOAST_TITLE',
      duration: 0,
      buttons: [{ text, icon: 'refresh', handler: () => void this.updateApp() }],
    });
  }

  private async updateApp(): Promise<void> {
    await this.updates.activateUpdate();
    this.document.location.reload();
  }
}
