import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

export enum AlertsFilterEnum {
  Read,
  Unread,
  All,
}

@Component({
  selector: 'pv-alert-list-filter-panel',
  imports: [TranslatePipe],
  template: `
    <div class="group pv-on-background">
      <label>
        <input
          #unread
          type="checkbox"
          [checked]="initiallyRead() !== true"
          [disabled]="disabled()"
          (change)="filter(unread.checked, read.checked)"
        />
        {{ 'ALERTS_ALL_UNREAD' | translate }}
      </label>
      <label>
        <input
          #read
          type="checkbox"
          [checked]="initiallyRead() !== false"
          [disabled]="disabled()"
          (change)="filter(unread.checked, read.checked)"
        />
        {{ 'ALERTS_ALL_READ' | translate }}
      </label>
    </div>
    <div class="group pv-on-background">
      <button type="button" [disabled]="disabled()" (click)="markAllRead.emit()">
        <span class="material-icons" aria-hidden="true">done_all</span>
        {{ 'ALERTS_MARK_ALL_READ' | translate }}
      </button>
      <button type="button" [disabled]="disabled()" (click)="archiveAll.emit()">
        <span class="material-icons" aria-hidden="true">archive</span>
        {{ 'ALERTS_ARCHIVE_ALL' | translate }}
      </button>
    </div>
  `,
  styleUrl: './alert-list-filter-panel.component.scss',
  host: { class: 'pv-column' },
})
export class AlertListFilterPanelComponent {
  readonly disabled = input(false);
  /** `undefined`: both read and unread rows. */
  readonly initiallyRead = input<boolean>();
  readonly setFilter = output<AlertsFilterEnum>();
  readonly markAllRead = output();
  readonly archiveAll = output();

  protected filter(showsUnread: boolean, showsRead: boolean): void {
    if (showsUnread === showsRead) this.setFilter.emit(AlertsFilterEnum.All);
    else this.setFilter.emit(showsRead ? AlertsFilterEnum.Read : AlertsFilterEnum.Unread);
  }
}
