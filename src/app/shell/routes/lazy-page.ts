import type { CanActivateFn, Route, Routes } from '@angular/router';
import { failFast } from '@core/device/scripts/import-script';
import type { RouteData } from '@core/routing/route-data';
import { sequentialGuard } from '@shell/guards/sequential.guard';

interface PageOptions {
  title?: RouteData['title'];
  /** They run one after the other, and the first that refuses decides. */
  guards?: CanActivateFn[];
  /** Whether keyboard focus moves to the main region on arrival. It does unless this is false. */
  focus?: boolean;
}

export const loadError404 = () =>
  failFast(() => import('../error404/error404.component')).then((m) => m.Error404Component);

/** Has the pages below a feature's entry fail soon, too, if their code cannot be had, so that the user is told. */
function openedByUser({ loadComponent, children, ...route }: Route): Route {
  return {
    ...route,
    ...(loadComponent && { loadComponent: () => failFast(loadComponent) }),
    ...(children && { children: children.map(openedByUser) }),
  };
}

/** The entry of a feature whose routes, slices and pages are fetched on first use. */
export function lazyPage(path: string, loadRoutes: () => Promise<Routes>, options: PageOptions = {}): Route {
  const { title, guards, focus = true } = options;
  const data: RouteData = { ...(title && { title }), ...(focus && { focusMainOnNavigate: true }) };
  // Where a page needs an id, the address without one would match and show nothing.
  const loadChildren = async () => [
    ...(await failFast(loadRoutes)).map(openedByUser),
    { path: '', loadComponent: loadError404 },
  ];
  return { path, loadChildren, data, canActivate: guards && [sequentialGuard(...guards)] };
}
