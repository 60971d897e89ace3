import { onDetailPage, type PageHooks } from './on-detail-page';

/** Enters for the route's module, again when only the module changes, and leaves with the page. Gives the id. */
export function onModulePage(hooks: PageHooks<number>) {
  return onDetailPage('moduleId', hooks);
}
