import { Component, input, output } from '@angular/core';
import { ListRowComponent } from '@shared/list-row/list-row.component';
import type { QandaSession } from '../data/qanda.model';

@Component({
  selector: 'pv-qanda-list',
  imports: [ListRowComponent],
  template: `
    <ul class="pv-stack">
      @for (qanda of qandas(); track qanda.id) {
        <li [class]="'pv-qanda-list-item-' + qanda.id" [attr.data-row]="qanda.id">
          <pv-list-row [name]="qanda.name" (pressed)="selectQanda.emit(qanda.id)">
            <span class="pv-thumbnail pv-thumbnail--round"><span class="material-icons">help</span></span>
          </pv-list-row>
        </li>
      }
    </ul>
  `,
  styles: `
    .pv-thumbnail {
      background: var(--pv-accent-color);
      color: var(--pv-text-on-accent-color);
    }
  `,
})
export class QandaListComponent {
  readonly qandas = input.required<readonly QandaSession[]>();
  readonly selectQanda = output<number>();
}
