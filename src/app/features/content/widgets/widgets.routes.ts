import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { WidgetEffects } from './data/widget.effects';
import { widgetFeature } from './data/widget.reducer';
import { WidgetPageComponent } from './pages/widget-page.component';

export const WIDGET_ROUTES: Routes = [
  { path: '', component: WidgetPageComponent, providers: [provideState(widgetFeature), provideEffects(WidgetEffects)] },
];
