import { Component, input, output } from '@angular/core';
import { OrganiserIconDirective } from '@shared/icon/organiser-icon.directive';
import { ListRowComponent } from '@shared/list-row/list-row.component';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import type { InfoPageEntry } from '../data/info-page.model';

@Component({
  selector: 'pv-info-page-list',
  imports: [ImageDimensionsPipe, ListRowComponent, OrganiserIconDirective, UnlessBrokenPipe],
  template: `
    <ul class="pv-stack">
      @for (page of infoPages(); track page.id) {
        <li [class]="'pv-info-page-list-item-' + page.id" [attr.data-row]="page.id">
          <pv-list-row [name]="page.title" (pressed)="pageAction.emit(page)">
            @if (page.icon_toggle !== 'none') {
              <span class="pv-thumbnail pv-thumbnail--round" [class.badge]="page.icon_toggle === 'text'">
                @if (page.icon_toggle === 'text') {
                  <span class="material-icons" [pvOrganiserIcon]="page.icon_text"></span>
                } @else if (page.icon_img | imageDimensions: 56 | unlessBroken; as src) {
                  <img alt="" loading="lazy" [src]="src" />
                }
              </span>
            }
          </pv-list-row>
        </li>
      }
    </ul>
  `,
  styles: `
    .badge {
      background: var(--pv-primary-color);
      color: var(--pv-text-on-primary-color);
    }
  `,
})
export class InfoPageListComponent {
  readonly infoPages = input.required<readonly InfoPageEntry[]>();
  readonly pageAction = output<InfoPageEntry>();
}
