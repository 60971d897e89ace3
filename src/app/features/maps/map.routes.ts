import type { Routes } from '@angular/router';
import { provideMaps } from './data/map.providers';
import { MapPageComponent } from './pages/map-page/map-page.component';

// Apart from the list's routes, so that the map library is fetched only for a map.
export const MAP_ROUTES: Routes = [{ path: ':mapId', component: MapPageComponent, providers: provideMaps() }];
