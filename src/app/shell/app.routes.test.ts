import type { Routes } from '@angular/router';
import { expect, test } from 'vitest';
import { demoPagePath, DEMO_PAGES } from '../../../e2e/support/demo-pages';
import { APP_ROUTES } from './app.routes';
import { AppReloadComponent } from './reload/app-reload.component';
import { loadError404 } from './routes/lazy-page';

/** Returns the full path of every route that renders a page, in the order in which the router tries them. */
async function pagesOf(routes: Routes, parent = ''): Promise<string[]> {
  const pages = routes.map(async ({ path, component, loadComponent, children, loadChildren }) => {
    const full = path ? `${parent}/${path}` : parent;
    const childRoutes = children ?? ((await loadChildren?.()) as Routes | undefined);
    if (childRoutes) return pagesOf(childRoutes, full);
    // Excludes the routes for URLs that lack a required id, because these routes only show the 404 page.
    const lacksId = path === '' && loadComponent === loadError404;
    // Excludes `AppReloadComponent`, because it renders nothing.
    const isPage = component ? component !== AppReloadComponent : loadComponent && !lacksId;
    return isPage ? [full] : [];
  });
  return (await Promise.all(pages)).flat();
}

const matches = (page: string, address: string) =>
  new RegExp(`^${page.replace(/:\w+/g, '[^/]+').replace('**', '.+')}(\\?|$)`).test(address);

test('the journeys open every page of the route table', { timeout: 60_000 }, async () => {
  const pages = await pagesOf(APP_ROUTES);
  const visited = DEMO_PAGES.map((demoPage) => pages.find((page) => matches(page, demoPagePath(demoPage, 'demo'))));

  const missing = pages.filter((page) => !visited.includes(page));
  expect(missing, 'pages to add to e2e/support/demo-pages.ts').toEqual([]);
});
