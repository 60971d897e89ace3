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

  /** The page exists, but its record has been lost on the way. It takes this one's place as soon as it is there. */
  readonly mayStillCome = input(false, { transform: booleanAttribute });

  protected tryAgain(): void {
    // The button goes, and whoever uses the keyboard goes on from the page.
    this.host.closest('main')?.focus({ preventScroll: true });
    this.failedReads.tryAgain();
  }

  protected onHomepage(): void {
    this.appCore.dispatch(AppCoreActions.navigateHome());
  }
}
