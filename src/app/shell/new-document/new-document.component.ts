import { afterNextRender, Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { SplashScreenService } from '../start/splash-screen.service';
import { NewDocumentService } from './new-document.service';

/** Takes the place of the last page until the document is replaced. */
@Component({ selector: 'pv-new-document', template: '' })
export class NewDocumentComponent {
  constructor() {
    inject(SplashScreenService).show();
    const documents = inject(NewDocumentService);
    const url = inject(Router).currentNavigation()?.extras.info;
    // The address itself leads nowhere.
    afterNextRender(() => void documents.load(typeof url === 'string' ? url : '/'));
  }
}
