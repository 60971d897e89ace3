import type { Routes } from '@angular/router';
import { provideMaps } from './data/map.providers';
import { MapPageComponent } from './pages/map-page/map-page.component';

// Separate from the list's routes, so that only a map's page loads the map library.
export const MAP_ROUTES: Routes = [{ path: ':mapId', component: MapPageComponent, providers: provideMaps() }];
