import { Component, computed, effect, input, signal, viewChild, type ElementRef } from '@angular/core';
import type { PersonInline } from '@core/people/person-inline.model';
import { TranslatePipe } from '@ngx-translate/core';
import { observeSize } from '@shared/directives/observe-size';
import { gentleScrollBehavior } from '@shared/directives/scroll-behavior';
import { TooltipDirective } from '@shared/directives/tooltip.directive';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import type { MeetingTimeSegment } from '../../data/time-segments';

/** Who of a group can make the chosen time. */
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

  protected readonly canScrollBack = signal(false);
  protected readonly canScrollForward = signal(false);

  protected readonly unavailableIds = computed(() => {
    const users = this.timeSegments().flatMap(({ users = [] }) => users);
    return new Set(users.filter(({ available }) => !available).map(({ user_id }) => String(user_id)));
  });

  protected readonly avatars = computed(() =>
    this.people().map((person) => ({
      person,
      name: `${person.first_name} ${person.last_name}`,
      available: !this.unavailableIds().has(String(person.id)),
    })),
  );

  constructor() {
    effect((onCleanup) => {
      const sizes = observeSize(this.row().nativeElement).subscribe(() => this.measure());
      onCleanup(() => sizes.unsubscribe());
    });
  }

  protected measure(): void {
    const { scrollLeft, clientWidth, scrollWidth } = this.row().nativeElement;
    // Right-to-left rows count their offset downwards from zero.
    const passed = Math.abs(scrollLeft);
    this.canScrollBack.set(passed > 1);
    this.canScrollForward.set(passed + clientWidth < scrollWidth - 1);
  }

  protected scroll(step: 1 | -1): void {
    const row = this.row().nativeElement;
    const forwards = getComputedStyle(row).direction === 'rtl' ? -1 : 1;
    row.scrollBy({ left: (step * forwards * row.clientWidth) / 1.5, behavior: gentleScrollBehavior() });
  }
}
