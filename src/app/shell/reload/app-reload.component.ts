import { afterNextRender, Component, DestroyRef, inject } from '@angular/core';
import { ChatPopupActions } from '@features/chat/data/chat.actions';
import { Store } from '@ngrx/store';
import { SplashScreenService } from '../start/splash-screen.service';
import { AppReloadService } from './app-reload.service';

/** An empty page that replaces the visible page until the browser reloads the app. */
@Component({ selector: 'pv-app-reload', template: '' })
export class AppReloadComponent {
  constructor() {
    inject(SplashScreenService).show();
    // Closes the chat popup, which is not part of the page, so that it saves its draft.
    inject(Store).dispatch(ChatPopupActions.close());
    const appReload = inject(AppReloadService);
    const reloadPage = inject(DestroyRef);
    afterNextRender(() => void appReload.completeReload(reloadPage));
  }
}
