import { Component, inject } from '@angular/core';
import { AppCoreFacadeService } from '@core/app-core/app-core-facade.service';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { LottieComponent } from '@shared/lottie/lottie.component';

@Component({
  selector: 'pv-error404',
  imports: [IonButton, LottieComponent, TranslatePipe],
  templateUrl: './error404.component.html',
  styleUrl: './error404.component.scss',
})
export class Error404Component {
  private readonly appCore = inject(AppCoreFacadeService);

  protected onHomepage(): void {
    this.appCore.dispatch(AppCoreActions.navigateHome());
  }
}
