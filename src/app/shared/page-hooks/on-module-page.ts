import { onDetailPage, type PageHooks } from './on-detail-page';

/**
 * Calls `enter` for each module that the route names, and `leave` when the page is destroyed. Returns the module's id.
 */
export function onModulePage(hooks: PageHooks<number>) {
  return onDetailPage('moduleId', hooks);
}
