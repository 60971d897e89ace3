import { Component, input, output } from '@angular/core';
import type { PortalApp } from '@core/app/portal/portal.model';
import { PortalCardComponent } from '../portal-card.component';

/** A portal's events, as rows on a phone and as a grid of cards on a wide screen. */
@Component({
  selector: 'pv-portal-list',
  imports: [PortalCardComponent],
  template: `
    <ul class="pv-list-cards" role="list">
      @for (app of portalApps(); track app.id) {
        <li [attr.data-row]="app.id">
          <pv-portal-card
            class="pv-portal-list-item-{{ app.related_app }}"
            [app]="app"
            (enter)="goToPortalApp.emit($event)"
          />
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
