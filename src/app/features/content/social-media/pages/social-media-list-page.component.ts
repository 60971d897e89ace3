import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { ContentPageComponent } from '@shared/page/content-page.component';
import type { SocialAccount } from '../data/social-accounts';
import { SocialMediaFacadeService } from '../data/social-media-facade.service';
import { SocialMediaListPageActions } from '../data/social-media.actions';
import { SocialMediaListComponent } from '../ui/social-media-list.component';

@Component({
  selector: 'pv-social-media-list-page',
  imports: [ContentPageComponent, SocialMediaListComponent],
  template: `
    <pv-content-page [status]="view().status">
      <pv-social-media-list class="pv-column" [accounts]="view().accounts" (accountClick)="open($event)" />
    </pv-content-page>
  `,
})
export class SocialMediaListPageComponent {
  private readonly socialMedia = inject(SocialMediaFacadeService);

  protected readonly moduleId = onModulePage({
    enter: (socialMediaModuleId) =>
      this.socialMedia.dispatch(SocialMediaListPageActions.enterPage({ socialMediaModuleId })),
    leave: () => this.socialMedia.dispatch(SocialMediaListPageActions.leavePage()),
  });
  protected readonly view = toSignal(this.socialMedia.getListView(), { requireSync: true });

  protected open(account: SocialAccount): void {
    this.socialMedia.dispatch(SocialMediaListPageActions.goToAccount({ account, moduleId: this.moduleId() }));
  }
}
