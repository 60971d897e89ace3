import { Component, computed, input, viewChild, type ElementRef } from '@angular/core';
import { fullName } from '@core/people/full-name';
import type { PersonInline } from '@core/people/person-inline.model';
import { TranslatePipe } from '@ngx-translate/core';
import { TooltipDirective } from '@shared/directives/tooltip.directive';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { scrollInlineBy } from '@shared/scrolling/scroll-behavior';
import { trackScrollLimits } from '@shared/scrolling/scroll-limits';
import type { MeetingTimeSegment } from '../../data/time-segments';

/** Shows which people of a group are available at the selected time. */
@Component({
  selector: 'pv-time-picker-group-header',
  imports: [PersonIconComponent, TooltipDirective, TranslatePipe],
  templateUrl: './group-header.component.html',
  styleUrl: './group-header.component.scss',
})
export class TimePickerGroupHeaderComponent {
  readonly people = input.required<readonly PersonInline[]>();
  readonly timeSegments = input.required<readonly MeetingTimeSegment[]>();

  private readonly row = viewChild.required<ElementRef<HTMLElement>>('row');

  protected readonly scrollLimits = trackScrollLimits(this.row);

  protected readonly unavailableIds = computed(() => {
    const users = this.timeSegments().flatMap(({ users = [] }) => users);
    return new Set(users.filter(({ available }) => !available).map(({ user_id }) => String(user_id)));
  });

  protected readonly avatars = computed(() =>
    this.people().map((person) => ({
      person,
      name: fullName(person),
      available: !this.unavailableIds().has(String(person.id)),
    })),
  );

  protected scroll(step: 1 | -1): void {
    const row = this.row().nativeElement;
    scrollInlineBy(row, (step * row.clientWidth) / 1.5);
  }
}
