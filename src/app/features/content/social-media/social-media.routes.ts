import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { SocialMediaListPageEffects } from './data/social-media-list-page.effects';
import { socialMediaFeature } from './data/social-media.reducer';
import { TwitterPageEffects } from './data/twitter-page.effects';
import { NetworkPageComponent } from './pages/network-page/network-page.component';
import { SocialMediaListPageComponent } from './pages/social-media-list-page.component';
import { TwitterPageComponent } from './pages/twitter-page/twitter-page.component';

export const SOCIAL_MEDIA_ROUTES: Routes = [
  {
    path: '',
    providers: [provideState(socialMediaFeature), provideEffects(SocialMediaListPageEffects, TwitterPageEffects)],
    children: [
      { path: '', component: SocialMediaListPageComponent },
      { path: 'facebook/:username', component: NetworkPageComponent, data: { network: 'facebook' } },
      { path: 'youtube/:username', component: NetworkPageComponent, data: { network: 'youtube' } },
      { path: 'snapchat/:username', component: NetworkPageComponent, data: { network: 'snapchat' } },
      { path: 'twitter', component: TwitterPageComponent, data: { mode: 'user' } },
      { path: 'twitter-hashtags', component: TwitterPageComponent, data: { mode: 'hashtags' } },
    ],
  },
];
