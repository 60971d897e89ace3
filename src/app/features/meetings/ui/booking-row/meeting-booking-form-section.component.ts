import { Component } from '@angular/core';

/** A section of rows, separated from the previous section by a line. */
@Component({
  selector: 'pv-meeting-booking-form-section',
  template: '<ng-content />',
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--pv-space-4);
      padding-block: var(--pv-space-5);
    }

    :host(:not(:first-of-type)) {
      border-block-start: 1px solid var(--pv-divider-color);
    }
  `,
})
export class MeetingBookingFormSectionComponent {}
