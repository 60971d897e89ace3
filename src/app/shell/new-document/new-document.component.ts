import { afterNextRender, Component, DestroyRef, inject } from '@angular/core';
import { Router } from '@angular/router';
import { infoOf } from '@core/routing/navigation-info';
import { ChatPopupActions } from '@features/chat/data/chat.actions';
import { Store } from '@ngrx/store';
import { SplashScreenService } from '../start/splash-screen.service';
import { NewDocumentService } from './new-document.service';

/** Takes the place of the last page until the document is replaced. */
@Component({ selector: 'pv-new-document', template: '' })
export class NewDocumentComponent {
  constructor() {
    inject(SplashScreenService).show();
    // The chat popup is no part of the page, so it is closed here. As it closes, it keeps what is typed there.
    inject(Store).dispatch(ChatPopupActions.close());
    const documents = inject(NewDocumentService);
    const stopover = inject(DestroyRef);
    const info = infoOf(inject(Router).currentNavigation());
    // Without a next document, somebody has opened this page's own address, which leads nowhere.
    const next = typeof info === 'object' ? info : { url: '/' };
    afterNextRender(() => void documents.load(next, stopover));
  }
}
