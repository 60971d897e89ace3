import type { CanActivateFn, LoadChildrenCallback, Route } from '@angular/router';
import type { RouteData } from '@core/routing/route-data';
import { sequentialGuard } from '@core/routing/sequential.guard';

interface PageOptions {
  title?: RouteData['title'];
  /** They decide in turn. */
  guards?: CanActivateFn[];
  /** Whether keyboard focus moves to the main region on arrival. It does unless this is false. */
  focus?: boolean;
}

/** The entry of a feature whose routes, slices and pages are fetched on first use. */
export function lazyPage(path: string, loadChildren: LoadChildrenCallback, options: PageOptions = {}): Route {
  const { title, guards, focus = true } = options;
  const data: RouteData = { ...(title && { title }), ...(focus && { focusMainOnNavigate: true }) };
  return { path, loadChildren, data, canActivate: guards && [sequentialGuard(...guards)] };
}
