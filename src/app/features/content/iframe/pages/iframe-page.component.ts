import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { SafeUrlPipe } from '@core/content/html/safe-url.pipe';
import { TranslatePipe } from '@ngx-translate/core';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { ContentPageComponent } from '@shared/page/content-page.component';
import { IframeFacadeService } from '../data/iframe-facade.service';
import { IframeActions } from '../data/iframe.actions';

@Component({
  selector: 'pv-iframe',
  imports: [ContentPageComponent, SafeUrlPipe, TranslatePipe],
  template: `
    <pv-content-page emptyMessage="IFRAME_NO_LINK" [status]="view().status" [empty]="view().empty">
      @if (view().url; as url) {
        <iframe class="pv-fill" allowfullscreen [title]="'IFRAME_TITLE' | translate" [src]="url | safeUrl"></iframe>
      }
    </pv-content-page>
  `,
  styles: `
    /* White as in a browser's tab, because embedded pages without their own background expect a white background. */
    iframe {
      background: #fff;
    }
  `,
})
export class IframePageComponent {
  private readonly iframeFacade = inject(IframeFacadeService);

  protected readonly view = toSignal(this.iframeFacade.getView(), { requireSync: true });

  constructor() {
    onModulePage({
      enter: (moduleId) => this.iframeFacade.dispatch(IframeActions.enterPage({ moduleId })),
      leave: () => this.iframeFacade.dispatch(IframeActions.leavePage()),
    });
  }
}
