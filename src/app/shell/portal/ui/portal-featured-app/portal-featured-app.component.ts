import { Component, input, output } from '@angular/core';
import type { PortalApp } from '@core/portal/portal.model';
import { PortalCaptionComponent } from '../portal-caption.component';
import { PortalPictureComponent } from '../portal-picture.component';

@Component({
  selector: 'pv-portal-featured-app',
  imports: [PortalCaptionComponent, PortalPictureComponent],
  template: `
    @let app = featuredApp();
    <article class="pv-card">
      <pv-portal-picture glyph="important_devices" [src]="app.banner" />
      <pv-portal-caption [app]="app" (enter)="goToPortalApp.emit(app)" />
    </article>
  `,
  styleUrl: './portal-featured-app.component.scss',
})
export class PortalFeaturedAppComponent {
  readonly featuredApp = input.required<PortalApp>();
  readonly goToPortalApp = output<PortalApp>();
}
