import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { DeviceService } from '@core/device/native/device.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { PageComponent } from '@shared/page/page.component';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { PwaInstallActions } from '../pwa-install.actions';
import { PwaInstallService } from '../pwa-install.service';

@Component({
  selector: 'pv-pwa-install-page',
  imports: [IonButton, PageComponent, TranslatePipe, UnlessBrokenPipe],
  templateUrl: './pwa-install-page.component.html',
  styleUrl: './pwa-install-page.component.scss',
})
export class PwaInstallPageComponent {
  private readonly appCore = inject(AppCoreFacadeService);
  protected readonly install = inject(PwaInstallService);
  protected readonly canInstall = toSignal(this.install.canInstall$, { requireSync: true });
  protected readonly isIosSafari = inject(DeviceService).isIosSafari();
  protected readonly settings = toSignal(this.appCore.getAppSettings());

  protected goToWebVersion(): void {
    this.appCore.dispatch(PwaInstallActions.goToWebVersion());
  }
}
