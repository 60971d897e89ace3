import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { IframeEffects } from './data/iframe.effects';
import { iframeFeature } from './data/iframe.reducer';
import { IframePageComponent } from './pages/iframe-page.component';

export const IFRAME_ROUTES: Routes = [
  { path: '', component: IframePageComponent, providers: [provideState(iframeFeature), provideEffects(IframeEffects)] },
];
