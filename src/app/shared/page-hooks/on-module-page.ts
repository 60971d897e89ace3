import { onDetailPage, type PageHooks } from './on-detail-page';

/**
 * Calls `enter` with the id of the route's module, and again when the id changes. Calls `leave` when the page is
 * destroyed. Returns the id.
 */
export function onModulePage(hooks: PageHooks<number>) {
  return onDetailPage('moduleId', hooks);
}
