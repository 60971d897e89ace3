import { Component, inject, input, output } from '@angular/core';
import type { PortalApp } from '@core/portal/portal.model';
import { BusyDirective } from '@shared/directives/busy.directive';
import { PortalFacadeService } from '../data/portal-facade.service';
import { PortalDateComponent } from './portal-date.component';

/** An event's name and days. The name is a button that fills the card around it. */
@Component({
  selector: 'pv-portal-caption',
  imports: [BusyDirective, PortalDateComponent],
  template: `
    <h2>
      <button type="button" class="pv-stretched" [pvBusy]="portal.isEntering(app())" (click)="enter.emit()">
        {{ app().app_name }}
      </button>
    </h2>
    <pv-portal-date [app]="app()" />
  `,
  styleUrl: './portal-caption.component.scss',
})
export class PortalCaptionComponent {
  readonly app = input.required<PortalApp>();
  readonly enter = output();

  protected readonly portal = inject(PortalFacadeService);
}
