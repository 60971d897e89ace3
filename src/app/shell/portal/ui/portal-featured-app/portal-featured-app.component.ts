import { Component, inject, input, output } from '@angular/core';
import type { PortalApp } from '@core/portal/portal.model';
import { BusyDirective } from '@shared/directives/busy.directive';
import { PortalFacadeService } from '../../data/portal-facade.service';
import { PortalDateComponent } from '../portal-date.component';
import { PortalPictureComponent } from '../portal-picture.component';

@Component({
  selector: 'pv-portal-featured-app',
  imports: [BusyDirective, PortalDateComponent, PortalPictureComponent],
  template: `
    @let app = featuredApp();
    <article class="pv-card">
      <pv-portal-picture glyph="important_devices" [src]="app.banner" />
      <div class="caption">
        <h2>
          <button
            type="button"
            class="pv-stretched"
            [pvBusy]="portal.isEntering(app)"
            (click)="goToPortalApp.emit(app)"
          >
            {{ app.app_name }}
          </button>
        </h2>
        <pv-portal-date [app]="app" />
      </div>
    </article>
  `,
  styleUrl: './portal-featured-app.component.scss',
})
export class PortalFeaturedAppComponent {
  readonly featuredApp = input.required<PortalApp>();
  protected readonly portal = inject(PortalFacadeService);
  readonly goToPortalApp = output<PortalApp>();
}
