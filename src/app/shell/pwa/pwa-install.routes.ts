import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { PwaInstallPageComponent } from './pwa-install-page/pwa-install-page.component';
import { PwaInstallEffects } from './pwa-install.effects';

export const INSTALL_ROUTES: Routes = [
  { path: '', component: PwaInstallPageComponent, providers: [provideEffects(PwaInstallEffects)] },
];
