import { Component, input, output } from '@angular/core';
import { ListRowComponent } from '@shared/list-row/list-row.component';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import type { MapRecord } from '../data/map.model';

@Component({
  selector: 'pv-map-list',
  imports: [ImageDimensionsPipe, ListRowComponent, UnlessBrokenPipe],
  template: `
    <ul class="pv-stack">
      @for (map of maps(); track map.id) {
        <li [class]="'pv-map-list-item-' + map.id" [attr.data-row]="map.id">
          <pv-list-row [name]="map.location_name" (pressed)="viewMap.emit(map.id)">
            <span class="pv-thumbnail">
              @if (map.image | imageDimensions: 56 | unlessBroken; as src) {
                <img loading="lazy" [src]="src" [alt]="map.location_name || ''" />
              } @else {
                <span class="material-icons">place</span>
              }
            </span>
          </pv-list-row>
        </li>
      }
    </ul>
  `,
})
export class MapListComponent {
  readonly maps = input.required<readonly MapRecord[]>();
  readonly viewMap = output<number>();
}
