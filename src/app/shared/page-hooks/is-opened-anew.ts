import type { Router } from '@angular/router';

/** Whether a page is only left to be loaded anew, as for a release. It then finds its drafts again. */
export function isOpenedAnew(router: Router): boolean {
  const next = router.currentNavigation()?.extras.info as { url?: string } | undefined;
  return next?.url === router.url;
}
