import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { ModuleListComponent } from '@shared/module-list/module-list.component';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { LiveStreamFacadeService } from '../data/live-stream-facade.service';
import { LiveStreamListPageActions } from '../data/live-stream.actions';
import type { LiveStream } from '../data/live-stream.model';
import { LiveStreamListComponent } from '../ui/live-stream-list/live-stream-list.component';

@Component({
  selector: 'pv-live-stream-list-page',
  imports: [LiveStreamListComponent, ModuleListComponent, TranslatePipe],
  template: `
    <pv-module-list
      keepRowsOnRefresh
      emptyMessage="LIVE_STREAM_NO_DATA_MESSAGE"
      [status]="view().status"
      [empty]="!view().active.length && !view().idle.length"
      (refresh)="refresh()"
      (searched)="search($event)"
    >
      <pv-live-stream-list
        [title]="'AGENDA_SESSION_STATUS_ACTIVE' | translate"
        [streams]="view().active"
        (viewStream)="open($event)"
      />
      <pv-live-stream-list
        [title]="'AGENDA_SESSION_STATUS_IDLE' | translate"
        [streams]="view().idle"
        (viewStream)="open($event)"
      />
    </pv-module-list>
  `,
})
export class LiveStreamListPageComponent {
  private readonly streams = inject(LiveStreamFacadeService);
  private readonly moduleId = onModulePage({
    enter: (moduleId) => this.streams.dispatch(LiveStreamListPageActions.enterPage({ moduleId })),
    leave: () => this.streams.dispatch(LiveStreamListPageActions.leavePage()),
  });

  protected readonly view = toSignal(this.streams.getListView(), { requireSync: true });

  protected refresh(): void {
    this.streams.dispatch(LiveStreamListPageActions.refreshPageData({ moduleId: this.moduleId() }));
  }

  protected search(searchTerm: string): void {
    this.streams.dispatch(LiveStreamListPageActions.submitSearch({ searchTerm }));
  }

  protected open({ id }: LiveStream): void {
    this.streams.dispatch(LiveStreamListPageActions.viewStream({ streamId: id }));
  }
}
