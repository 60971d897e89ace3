import { DOCUMENT, inject } from '@angular/core';
import { Router, type CanActivateFn } from '@angular/router';
import { topOverlay } from '@core/dialogs/top-overlay';
import { BackWithinPageService } from '@core/routing/back-within-page.service';
import type { IonMenu } from '@ionic/core/components/ion-menu.js';

/**
 * Back, on a phone a gesture, closes what lies over the page, or has taken its place, before it leaves the page.
 * A dialog that a tap beside it does not close stays, with whatever was typed there.
 */
export const backClosesOverlay: CanActivateFn = () => {
  const document = inject(DOCUMENT);
  if (inject(Router).currentNavigation()?.trigger !== 'popstate') return true;

  const overlay = topOverlay(document);
  const menu = document.querySelector<IonMenu>('ion-menu.show-menu');
  if (overlay?.backdropDismiss) void overlay.dismiss();
  else if (!overlay) void menu?.close();
  return !overlay && !menu && !inject(BackWithinPageService).take();
};
