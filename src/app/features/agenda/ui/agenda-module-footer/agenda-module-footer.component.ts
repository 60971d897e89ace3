import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-agenda-module-footer',
  imports: [TranslatePipe],
  template: `
    @if (filterApplied()) {
      <div class="banner">
        <p>{{ 'TRACKS_APPLIED_BANNER_TITLE' | translate }}</p>
        <button type="button" (click)="clearFilter.emit()">
          {{ 'TRACKS_APPLIED_BANNER_BUTTON' | translate }}
          <span class="material-icons" aria-hidden="true">highlight_off</span>
        </button>
      </div>
    }
    <div class="actions">
      <button type="button" (click)="download.emit()">
        <span class="material-icons" aria-hidden="true">file_download</span>
        {{ downloadLabel() | translate }}
      </button>
      @if (showFilterButton()) {
        <span class="divider"></span>
        <button type="button" (click)="openFilter.emit()">
          <span class="material-icons" aria-hidden="true">filter_list</span>
          {{ 'AGENDA_NAV_FILTER' | translate }}
        </button>
      }
    </div>
  `,
  styleUrl: './agenda-module-footer.component.scss',
})
export class AgendaModuleFooterComponent {
  readonly downloadLabel = input.required<string>();
  readonly showFilterButton = input.required<boolean>();
  readonly filterApplied = input.required<boolean>();

  readonly download = output();
  readonly openFilter = output();
  readonly clearFilter = output();
}
