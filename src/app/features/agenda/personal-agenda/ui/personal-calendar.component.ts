import { Component, computed, input, output } from '@angular/core';
import { injectText } from '@core/app/i18n/text';
import { joinLocationNames } from '../../data/calendar-columns';
import { CalendarComponent } from '../../ui/calendar/calendar.component';
import type { ScheduledItem } from '../data/scheduled-item.model';

@Component({
  selector: 'pv-personal-agenda-calendar',
  imports: [CalendarComponent],
  template: '<pv-calendar [date]="date()" [groups]="groups()" (itemClick)="itemClick.emit($event.scheduled)" />',
})
export class PersonalCalendarComponent {
  readonly date = input.required<number>();
  readonly items = input.required<readonly ScheduledItem[]>();
  readonly itemClick = output<ScheduledItem>();

  private readonly text = injectText();

  protected readonly groups = computed(() => [
    {
      items: this.items().map((scheduled) => ({
        id: scheduled.session?.id ?? `meeting ${scheduled.meeting_id}`,
        start: Date.parse(scheduled.start),
        end: Date.parse(scheduled.end),
        title: this.titleOf(scheduled),
        // Unset for meetings, because the server's schedule doesn't contain their locations.
        location: scheduled.session ? joinLocationNames(scheduled.session) : undefined,
        colours: scheduled.session,
        scheduled,
      })),
    },
  ]);

  private titleOf({ title, session, meeting_id }: ScheduledItem): string {
    const name = title || session?.title || this.text('PERSONAL_AGENDA_SCHEDULED_ITEM_FALLBACK');
    return meeting_id ? `${name} ${this.text('PERSONAL_AGENDA_MEETING_LABEL')}` : name;
  }
}
