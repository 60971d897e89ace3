import { afterNextRender, Component, DestroyRef, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ChatPopupToggleActions } from '@core/chat-popup/chat-popup-toggle.actions';
import { Store } from '@ngrx/store';
import { SplashScreenService } from '../start/splash-screen.service';
import { NewDocumentService, type NextDocument } from './new-document.service';

/** Takes the place of the last page until the document is replaced. */
@Component({ selector: 'pv-new-document', template: '' })
export class NewDocumentComponent {
  constructor() {
    inject(SplashScreenService).show();
    // It stands beside the pages, and keeps what is typed there as it closes.
    inject(Store).dispatch(ChatPopupToggleActions.close());
    const documents = inject(NewDocumentService);
    const stopover = inject(DestroyRef);
    const next = inject(Router).currentNavigation()?.extras.info as NextDocument | undefined;
    // The address itself leads nowhere.
    afterNextRender(() => void documents.load(next ?? { url: '/' }, stopover));
  }
}
