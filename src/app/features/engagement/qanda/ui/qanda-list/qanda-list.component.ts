import { Component, input, output } from '@angular/core';
import type { QandaSession } from '../../data/qanda.model';

@Component({
  selector: 'pv-qanda-list',
  template: `
    <ul class="pv-stack">
      @for (qanda of qandas(); track qanda.id) {
        <li class="pv-card" [class]="'pv-qanda-list-item-' + qanda.id">
          <span class="material-icons badge" aria-hidden="true">help</span>
          <button type="button" class="pv-stretched" (click)="selectQanda.emit(qanda.id)">{{ qanda.name }}</button>
          <span class="material-icons pv-mirror chevron" aria-hidden="true">chevron_right</span>
        </li>
      }
    </ul>
  `,
  styleUrl: './qanda-list.component.scss',
})
export class QandaListComponent {
  readonly qandas = input.required<readonly QandaSession[]>();
  readonly selectQanda = output<number>();
}
