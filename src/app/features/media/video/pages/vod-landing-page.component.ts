import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NoDataComponent } from '@shared/no-data/no-data.component';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { PageComponent } from '@shared/page/page.component';
import { VodFacadeService } from '../data/vod-facade.service';
import { VodActions } from '../data/vod.actions';
import { VodDisplayTypeEnum } from '../data/vod.model';
import { VodListLayoutComponent } from './vod-list-layout.component';
import { VodSectionsLayoutComponent } from './vod-sections-layout/vod-sections-layout.component';

@Component({
  selector: 'pv-vod-landing-page',
  imports: [LoadStateComponent, NoDataComponent, PageComponent, VodListLayoutComponent, VodSectionsLayoutComponent],
  template: `
    <pv-page class="pv-fade-in">
      @if (module(); as module) {
        @if (module.display_mode === displays.List && module.page_title) {
          <pv-vod-list-layout [moduleData]="module" />
        } @else if (module.display_mode === displays.Section && module.page_title && module.header_image) {
          <pv-vod-sections-layout [moduleData]="module" />
        } @else {
          <pv-no-data />
        }
      } @else {
        <pv-load-state [empty]="true" [status]="status()" />
      }
    </pv-page>
  `,
  styles: `
    pv-page {
      --pv-fade-duration: 500ms;
      --pv-spinner-color: var(--pv-text-on-primary-color);

      background: var(--pv-primary-color);
    }
  `,
  host: { 'data-late-heading': '' },
})
export class VodLandingPageComponent {
  private readonly vod = inject(VodFacadeService);

  protected readonly displays = VodDisplayTypeEnum;
  protected readonly module = toSignal(this.vod.getVodModule(), { requireSync: true });
  protected readonly status = toSignal(this.vod.getStatus(), { requireSync: true });

  constructor() {
    onModulePage({
      enter: (moduleId) => this.vod.dispatch(VodActions.getVODModule({ moduleId })),
      leave: () => this.vod.dispatch(VodActions.leaveLandingPage()),
    });
  }
}
