import type { Routes } from '@angular/router';
import { expect, test } from 'vitest';
import { demoPagePath, DEMO_PAGES } from '../../../e2e/support/demo-pages';
import { APP_ROUTES } from './app.routes';
import { AppReloadComponent } from './reload/app-reload.component';
import { loadError404 } from './routes/lazy-page';

/** The full path of every route that draws a page, in the order in which the router tries them. */
async function pagesOf(routes: Routes, parent = ''): Promise<string[]> {
  const pages = routes.map(async ({ path, component, loadComponent, children, loadChildren }) => {
    const full = path ? `${parent}/${path}` : parent;
    const below = children ?? ((await loadChildren?.()) as Routes | undefined);
    if (below) return pagesOf(below, full);
    // An address that lacks its id has no page of its own.
    const lacksId = path === '' && loadComponent === loadError404;
    // Nor does a stopover draw one.
    const isPage = component ? component !== AppReloadComponent : loadComponent && !lacksId;
    return isPage ? [full] : [];
  });
  return (await Promise.all(pages)).flat();
}

const matches = (page: string, address: string) =>
  new RegExp(`^${page.replace(/:\w+/g, '[^/]+').replace('**', '.+')}(\\?|$)`).test(address);

test('the journeys walk every page of the route table', { timeout: 60_000 }, async () => {
  const pages = await pagesOf(APP_ROUTES);
  const walked = DEMO_PAGES.map((demoPage) => pages.find((page) => matches(page, demoPagePath(demoPage, 'demo'))));

  const missing = pages.filter((page) => !walked.includes(page));
  expect(missing, 'pages to add to e2e/support/demo-pages.ts').toEqual([]);
});
