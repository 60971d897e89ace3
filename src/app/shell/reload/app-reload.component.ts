import { afterNextRender, Component, DestroyRef, inject } from '@angular/core';
import { ChatPopupActions } from '@features/chat/data/chat.actions';
import { Store } from '@ngrx/store';
import { SplashScreenService } from '../start/splash-screen.service';
import { AppReloadService } from './app-reload.service';

/** Takes the place of the last page until the document is replaced. */
@Component({ selector: 'pv-app-reload', template: '' })
export class AppReloadComponent {
  constructor() {
    inject(SplashScreenService).show();
    // The chat popup is no part of the page, so it is closed here. As it closes, it keeps what is typed there.
    inject(Store).dispatch(ChatPopupActions.close());
    const appReload = inject(AppReloadService);
    const stopover = inject(DestroyRef);
    afterNextRender(() => void appReload.completeReload(stopover));
  }
}
