import type { CanActivateFn, Route, Routes } from '@angular/router';
import { failFast } from '@core/device/scripts/import-script';
import type { RouteData } from '@core/routing/route-data';
import { sequentialGuard } from '@shell/guards/sequential.guard';

interface PageOptions {
  title?: RouteData['title'];
  /** The guards run one after the other. The first result other than `true` decides. */
  guards?: CanActivateFn[];
  /** Set to false to keep the focus where it is. By default, the focus moves to the main region when the page opens. */
  focus?: boolean;
}

export const loadError404 = () =>
  failFast(() => import('../error404/error404.component')).then((m) => m.Error404Component);

/** Applies `failFast` to the code of a feature's pages, so that the user soon learns if the code fails to load. */
function withFailFast({ loadComponent, children, ...route }: Route): Route {
  return {
    ...route,
    ...(loadComponent && { loadComponent: () => failFast(loadComponent) }),
    ...(children && { children: children.map(withFailFast) }),
  };
}

/** Returns the route of a feature whose own routes, store slices and pages load on first use. */
export function lazyPage(path: string, loadRoutes: () => Promise<Routes>, options: PageOptions = {}): Route {
  const { title, guards, focus = true } = options;
  const data: RouteData = { ...(title && { title }), ...(focus && { focusMainOnNavigate: true }) };
  // Shows the 404 page if the URL lacks the id that a page needs. Without this route, such a URL would show an empty
  // page.
  const loadChildren = async () => [
    ...(await failFast(loadRoutes)).map(withFailFast),
    { path: '', loadComponent: loadError404 },
  ];
  return { path, loadChildren, data, canActivate: guards && [sequentialGuard(...guards)] };
}
