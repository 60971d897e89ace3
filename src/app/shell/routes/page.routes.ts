import type { Routes } from '@angular/router';
import { ROUTE_PATHS } from '@core/routing/route-paths';

/** The pages at `/{app}/…`. Sorted, a `lazyPage` a line. */
// prettier-ignore
export const PAGE_ROUTES: Routes = [
  { path: ROUTE_PATHS.infobooth, redirectTo: ROUTE_PATHS.infoPage },
];
