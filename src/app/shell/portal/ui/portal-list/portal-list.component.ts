import { Component, input, output } from '@angular/core';
import type { PortalApp } from '@core/portal/portal.model';
import { PortalCaptionComponent } from '../portal-caption.component';
import { PortalPictureComponent } from '../portal-picture.component';

/** Rows on a phone, a grid of cards on a wide screen. */
@Component({
  selector: 'pv-portal-list',
  imports: [PortalCaptionComponent, PortalPictureComponent],
  template: `
    <ul class="pv-list-cards" role="list">
      @for (app of portalApps(); track app.id) {
        <li class="pv-card pv-portal-list-item-{{ app.related_app }}" [attr.data-row]="app.id">
          <pv-portal-picture glyph="phone_iphone" [src]="app.list_icon" />
          <pv-portal-caption [app]="app" (enter)="goToPortalApp.emit(app)" />
        </li>
      }
    </ul>
  `,
  styleUrl: './portal-list.component.scss',
})
export class PortalListComponent {
  readonly portalApps = input.required<PortalApp[]>();
  readonly goToPortalApp = output<PortalApp>();
}
