import { Component, input, output } from '@angular/core';
import type { PortalApp } from '@core/app/portal/portal.model';
import { PortalCardComponent } from './portal-card.component';

@Component({
  selector: 'pv-portal-featured-app',
  imports: [PortalCardComponent],
  template: ` <article><pv-portal-card [app]="featuredApp()" (enter)="goToPortalApp.emit($event)" /></article> `,
})
export class PortalFeaturedAppComponent {
  readonly featuredApp = input.required<PortalApp>();
  readonly goToPortalApp = output<PortalApp>();
}
