import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { parseId } from '@core/api/http/api-path';
import type { PortalApp } from '@core/app/portal/portal.model';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { BusyDirective } from '@shared/directives/busy.directive';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { onPage } from '@shared/page-hooks/on-detail-page';
import { PageComponent } from '@shared/page/page.component';
import { PortalFacadeService } from '../../data/portal-facade.service';
import { PortalInfoPageActions } from '../../data/portal.actions';
import { PortalDateComponent } from '../../ui/portal-date.component';
import { PortalImageComponent } from '../../ui/portal-image.component';

@Component({
  selector: 'pv-portal-info-page',
  imports: [
    BusyDirective,
    CompileHtmlDirective,
    IonButton,
    IonContent,
    LoadingSpinnerComponent,
    PageComponent,
    PortalDateComponent,
    PortalImageComponent,
    TranslatePipe,
  ],
  templateUrl: './portal-info-page.component.html',
  styleUrl: './portal-info-page.component.scss',
})
export class PortalInfoPageComponent {
  protected readonly portal = inject(PortalFacadeService);
  protected readonly portalApp = toSignal(this.portal.getSinglePortalApp());

  constructor() {
    onPage(
      (params) => ({
        moduleId: parseId(params.get('moduleId')) ?? NaN,
        appId: parseId(params.get('portalAppId')) ?? NaN,
      }),
      {
        enter: (ids) => this.portal.dispatch(PortalInfoPageActions.enterPage(ids)),
        leave: () => this.portal.dispatch(PortalInfoPageActions.leavePage()),
      },
    );
  }

  protected register(url: string): void {
    this.portal.dispatch(PortalInfoPageActions.register({ url }));
  }

  protected enter(portalApp: PortalApp): void {
    this.portal.dispatch(PortalInfoPageActions.goToPortalApp({ portalApp }));
  }
}
