import type { Routes } from '@angular/router';
import { HtmlPageComponent } from './pages/html-page.component';

export const HTML_ROUTES: Routes = [{ path: '', component: HtmlPageComponent }];
