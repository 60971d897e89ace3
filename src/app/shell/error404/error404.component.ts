import { Location } from '@angular/common';
import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { AppCoreFacadeService } from '@core/app-core/app-core-facade.service';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { FailedReads } from '@core/loading/failed-reads.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { LottieComponent } from '@shared/lottie/lottie.component';
import { filter } from 'rxjs';
import { rememberedFailures, rememberedPage, rememberPage } from '../routes/remembered-page';

@Component({
  selector: 'pv-error404',
  imports: [IonButton, LottieComponent, TranslatePipe],
  templateUrl: './error404.component.html',
  styleUrl: './error404.component.scss',
})
export class Error404Component {
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly router = inject(Router);

  private readonly failures = rememberedFailures(inject(Location).getState());

  /** The address that got no answer, in whose place this page stands. */
  protected readonly failedPage = rememberedPage(inject(Location).getState());

  constructor() {
    inject(FailedReads)
      .nextTry(undefined, this.failures)
      .pipe(
        filter(() => !this.router.currentNavigation()),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.tryAgain());
  }

  protected tryAgain(): void {
    if (!this.failedPage) return;
    // The page's own entry passes on how often it has failed.
    const state = rememberPage(this.failedPage, this.failures);
    void this.router.navigateByUrl(this.failedPage, { replaceUrl: true, state });
  }

  protected onHomepage(): void {
    this.appCore.dispatch(AppCoreActions.navigateHome());
  }
}
