import type { Routes } from '@angular/router';
import { provideMaps } from './data/map.providers';
import { MapsPageComponent } from './pages/maps-page.component';

export const MAP_LIST_ROUTES: Routes = [{ path: '', component: MapsPageComponent, providers: provideMaps() }];
