import { Location } from '@angular/common';
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { AppCoreFacadeService } from '@core/app-core/app-core-facade.service';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { onTryAgain } from '@core/loading/failed-reads.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { LottieComponent } from '@shared/lottie/lottie.component';
import { rememberedPage } from '../routes/remembered-page';

@Component({
  selector: 'pv-error404',
  imports: [IonButton, LottieComponent, TranslatePipe],
  templateUrl: './error404.component.html',
  styleUrl: './error404.component.scss',
})
export class Error404Component {
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly router = inject(Router);

  /** The address that got no answer, in whose place this page stands. */
  protected readonly failedPage = rememberedPage(inject(Location).getState());

  constructor() {
    onTryAgain(
      () => this.failedPage && !this.router.currentNavigation(),
      () => this.tryAgain(),
    );
  }

  protected tryAgain(): void {
    if (this.failedPage) void this.router.navigateByUrl(this.failedPage, { replaceUrl: true });
  }

  protected onHomepage(): void {
    this.appCore.dispatch(AppCoreActions.navigateHome());
  }
}
