import type { Routes } from '@angular/router';
import { UserBadgePageComponent } from './pages/badge-page.component';

export const USER_BADGE_ROUTES: Routes = [{ path: '', component: UserBadgePageComponent }];
