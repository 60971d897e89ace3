import { onDetailPage, type PageHooks } from './on-detail-page';

/**
 * Calls `enter` for the route's module, and again if the module changes. Calls `leave` when the page is destroyed.
 * Returns the module's id.
 */
export function onModulePage(hooks: PageHooks<number>) {
  return onDetailPage('moduleId', hooks);
}
