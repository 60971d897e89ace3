import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { injectAppName } from '../app-core/current-app-name';
import { pathSegments } from './path-segments';

/** Whether the user is on the way to another event. A page that saves as it closes then has time for one request only. */
export function injectIsLeavingEvent(): () => boolean {
  const router = inject(Router);
  const appName = injectAppName();
  return () => {
    const next = router.currentNavigation()?.extractedUrl;
    return !!next && pathSegments(router.serializeUrl(next))[0] !== appName();
  };
}
