import { Component, computed, input } from '@angular/core';
import type { PortalApp } from '@core/app/portal/portal.model';
import { isSameLocalDay } from '@core/util/time/local-day';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';

/** The date of a one-day event, or an event's first and last day. */
@Component({
  selector: 'pv-portal-date',
  imports: [DateFormatPipe],
  template: `
    @if (isOneDay()) {
      <bdi>{{ app().start | dateFormat: 'longDate' }}</bdi>
    } @else {
      <bdi>
        {{ app().start | dateFormat: dayFormat }}
        <span class="portal-end-date">- {{ app().end | dateFormat: dayFormat }}</span>
      </bdi>
    }
  `,
  styles: `
    .portal-end-date {
      white-space: nowrap;
    }
  `,
  host: { class: 'pv-muted' },
})
export class PortalDateComponent {
  readonly app = input.required<PortalApp>();

  protected readonly dayFormat = { year: 'numeric', month: 'long', day: 'numeric' } as const;
  protected readonly isOneDay = computed(() => isSameLocalDay(this.app().start, this.app().end));
}
