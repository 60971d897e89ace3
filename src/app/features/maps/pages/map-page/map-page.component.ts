import { Component, computed, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { parseId } from '@core/api/http/api-path';
import { SafeUrlPipe } from '@core/content/html/safe-url.pipe';
import { httpUrl } from '@core/content/links/safe-url';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ContentPageComponent } from '@shared/page/content-page.component';
import { distinctUntilChanged, map, merge } from 'rxjs';
import { MapFacadeService } from '../../data/map-facade.service';
import { MapDetailActions } from '../../data/map.actions';
import { MapImageComponent } from '../../ui/map-image/map-image.component';

@Component({
  selector: 'pv-map-container',
  imports: [ContentPageComponent, IonButton, MapImageComponent, SafeUrlPipe, TranslatePipe],
  templateUrl: './map-page.component.html',
  styleUrl: './map-page.component.scss',
})
export class MapPageComponent {
  private readonly maps = inject(MapFacadeService);

  protected readonly view = toSignal(this.maps.getDetailView(), { requireSync: true });
  protected readonly frameUrl = computed(() => httpUrl(this.view().map?.google_link));

  constructor() {
    const route = inject(ActivatedRoute);
    // A link may change the map and the pin simultaneously. Reads both from the snapshot, so that `enterDetail` is
    // dispatched only once.
    merge(route.paramMap, route.queryParamMap)
      .pipe(
        map(() => route.snapshot),
        map(({ paramMap, queryParamMap }) => ({
          mapId: parseId(paramMap.get('mapId')) ?? NaN,
          pindrop: parseId(queryParamMap.get('pindrops')),
        })),
        distinctUntilChanged((a, b) => isDeepEqual(a, b)),
        takeUntilDestroyed(),
      )
      .subscribe((entry) => this.maps.dispatch(MapDetailActions.enterDetail(entry)));

    inject(DestroyRef).onDestroy(() => this.maps.dispatch(MapDetailActions.leavePage()));
  }

  protected seeAll(): void {
    this.maps.dispatch(MapDetailActions.seeAll());
  }
}
