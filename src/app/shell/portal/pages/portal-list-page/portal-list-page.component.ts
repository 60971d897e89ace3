import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { PortalApp } from '@core/app/portal/portal.model';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ModuleListComponent } from '@shared/module-list/module-list.component';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { PortalFacadeService } from '../../data/portal-facade.service';
import { PORTAL_FILTERS } from '../../data/portal-filters';
import { PortalListPageActions } from '../../data/portal.actions';
import { PortalFeaturedAppComponent } from '../../ui/portal-featured-app.component';
import { PortalListComponent } from '../../ui/portal-list/portal-list.component';

@Component({
  selector: 'pv-portal-list-page',
  imports: [IonButton, ModuleListComponent, PortalFeaturedAppComponent, PortalListComponent, TranslatePipe],
  templateUrl: './portal-list-page.component.html',
  styleUrl: './portal-list-page.component.scss',
})
export class PortalListPageComponent {
  private readonly portal = inject(PortalFacadeService);
  private readonly moduleId = onModulePage({
    enter: (moduleId) => this.portal.dispatch(PortalListPageActions.enterPage({ moduleId })),
    leave: () => this.portal.dispatch(PortalListPageActions.leavePage()),
  });
  protected readonly view = toSignal(this.portal.getListView(), { requireSync: true });
  protected readonly filters = Object.values(PORTAL_FILTERS);

  protected refresh(): void {
    this.portal.dispatch(PortalListPageActions.refreshPageData({ moduleId: this.moduleId() }));
  }

  protected search(searchTerm: string): void {
    this.portal.dispatch(PortalListPageActions.submitSearch({ searchTerm }));
  }

  protected updateFilter(filterName: string): void {
    this.portal.dispatch(PortalListPageActions.updateFilter({ filterName }));
  }

  protected openFilter(): void {
    this.portal.dispatch(PortalListPageActions.openFilter({ filterName: this.view().filterName }));
  }

  protected open(portalApp: PortalApp): void {
    this.portal.dispatch(PortalListPageActions.goToPortalApp({ portalApp }));
  }
}
