import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { onDetailPage } from '@shared/page-hooks/on-detail-page';
import { ContentPageComponent } from '@shared/page/content-page.component';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { InfoPageFacadeService } from '../../data/info-page-facade.service';
import { InfoPageDetailsActions } from '../../data/info-page.actions';
import type { InfoPageEntry } from '../../data/info-page.model';
import { InfoPageListComponent } from '../../ui/info-page-list.component';

@Component({
  selector: 'pv-info-page-details',
  imports: [CompileHtmlDirective, ContentPageComponent, InfoPageListComponent, TranslatePipe, UnlessBrokenPipe],
  templateUrl: './info-page-details.component.html',
  styleUrl: './info-page-details.component.scss',
})
export class InfoPageDetailsComponent {
  private readonly pages = inject(InfoPageFacadeService);

  protected readonly view = toSignal(this.pages.getDetailsView(), { requireSync: true });

  constructor() {
    onDetailPage('infoPageId', {
      enter: (infoPageId) => this.pages.dispatch(InfoPageDetailsActions.enterPage({ infoPageId })),
      leave: () => this.pages.dispatch(InfoPageDetailsActions.leavePage()),
    });
  }

  protected select(infoPage: InfoPageEntry): void {
    this.pages.dispatch(InfoPageDetailsActions.selectInfoPage({ infoPage }));
  }
}
