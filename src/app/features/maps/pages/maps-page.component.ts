import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BannerAdComponent } from '@features/content/banner-ad/ui/banner-ad.component';
import { ModuleListComponent } from '@shared/module-list/module-list.component';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { MapFacadeService } from '../data/map-facade.service';
import { MapListActions } from '../data/map.actions';
import { MapListComponent } from '../ui/map-list.component';

@Component({
  selector: 'pv-maps',
  imports: [BannerAdComponent, MapListComponent, ModuleListComponent],
  template: `
    <pv-module-list
      emptyMessage="MAPS_NO_RESULTS"
      [status]="view().status"
      [empty]="!view().maps.length"
      (refresh)="maps.dispatch(actions.refreshPageData())"
      (searched)="maps.dispatch(actions.submitSearch({ searchTerm: $event }))"
    >
      <pv-banner-ad listHeader [moduleId]="moduleId()" />
      <pv-map-list [maps]="view().maps" (viewMap)="maps.dispatch(actions.selectMap({ mapId: $event }))" />
    </pv-module-list>
  `,
})
export class MapsPageComponent {
  protected readonly maps = inject(MapFacadeService);
  protected readonly actions = MapListActions;
  protected readonly moduleId = onModulePage({
    enter: (moduleId) => this.maps.dispatch(MapListActions.enterList({ moduleId })),
    leave: () => this.maps.dispatch(MapListActions.leavePage()),
  });
  protected readonly view = toSignal(this.maps.getListView(), { requireSync: true });
}
