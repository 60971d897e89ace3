import { booleanAttribute, Component, ElementRef, inject, input } from '@angular/core';
import { AppCoreFacadeService } from '@core/app-core/app-core-facade.service';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { FailedReads } from '@core/loading/failed-reads.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { LottieComponent } from '@shared/lottie/lottie.component';

@Component({
  selector: 'pv-error404',
  imports: [IonButton, LoadingSpinnerComponent, LottieComponent, TranslatePipe],
  templateUrl: './error404.component.html',
  styleUrl: './error404.component.scss',
})
export class Error404Component {
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly failedReads = inject(FailedReads);

  /** Stands in for a page whose record was lost on the way. The page is shown as soon as the record is there. */
  readonly mayStillCome = input(false, { transform: booleanAttribute });

  protected tryAgain(): void {
    // The button is about to go, so the focus moves to the page.
    this.host.closest('main')?.focus({ preventScroll: true });
    this.failedReads.tryAgain();
  }

  protected onHomepage(): void {
    this.appCore.dispatch(AppCoreActions.navigateHome({ byTap: true }));
  }
}
