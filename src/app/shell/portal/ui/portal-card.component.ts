import { Component, inject, input, output } from '@angular/core';
import type { PortalApp } from '@core/app/portal/portal.model';
import { BusyDirective } from '@shared/directives/busy.directive';
import { PortalFacadeService } from '../data/portal-facade.service';
import { PortalDateComponent } from './portal-date.component';
import { PortalImageComponent } from './portal-image.component';

/** A card with an event's image, name and dates. The name is a button that fills the card. */
@Component({
  selector: 'pv-portal-card',
  imports: [BusyDirective, PortalDateComponent, PortalImageComponent],
  template: `
    @let event = app();
    @if (event.featured) {
      <pv-portal-image fallbackIcon="important_devices" [src]="event.banner" />
    } @else {
      <pv-portal-image fallbackIcon="phone_iphone" [src]="event.list_icon" />
    }
    <div class="caption">
      <h2>
        <button type="button" class="pv-stretched" [pvBusy]="portal.isEntering(event)" (click)="enter.emit(event)">
          {{ event.app_name }}
        </button>
      </h2>
      <pv-portal-date [app]="event" />
    </div>
  `,
  styleUrl: './portal-card.component.scss',
  host: { class: 'pv-card', '[class.featured]': 'app().featured' },
})
export class PortalCardComponent {
  readonly app = input.required<PortalApp>();
  readonly enter = output<PortalApp>();

  protected readonly portal = inject(PortalFacadeService);
}
