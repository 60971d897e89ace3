import type { Routes } from '@angular/router';

export const APP_ROUTES: Routes = [];
