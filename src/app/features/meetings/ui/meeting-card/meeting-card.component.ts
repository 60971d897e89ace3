import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { injectNow } from '@core/util/time/ticker.service';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import type { PopoverMenuItem } from '@shared/popover-menu/popover-menu.model';
import { PopoverMenuService } from '@shared/popover-menu/popover-menu.service';
import type { MeetingRecord } from '../../data/meeting.model';
import { counterpartOf } from '../../data/participants';
import { MeetingAvatarGroupComponent } from '../avatar-group/meeting-avatar-group.component';
import { ListPopoverService } from '../list-popover/list-popover.service';
import { EllipsisPipe } from '../pipes/ellipsis.pipe';
import { MeetingPlacePipe, MeetingRecurrencePipe, MeetingTimesPipe } from '../pipes/meeting-text.pipes';
import { MeetingFactComponent } from './meeting-fact.component';

/** The common part of the cards in all four lists. Projected content is placed at the end. */
@Component({
  selector: 'pv-meeting-card',
  imports: [
    EllipsisPipe,
    MeetingAvatarGroupComponent,
    MeetingFactComponent,
    MeetingPlacePipe,
    MeetingRecurrencePipe,
    MeetingTimesPipe,
    PersonNameComponent,
    TranslatePipe,
  ],
  templateUrl: './meeting-card.component.html',
  styleUrl: './meeting-card.component.scss',
  host: { '[class.stacked]': 'stacked()' },
})
export class MeetingCardComponent {
  private readonly popoverMenu = inject(PopoverMenuService);
  protected readonly listPopover = inject(ListPopoverService);
  protected readonly now = injectNow();

  readonly meeting = input.required<MeetingRecord>();
  readonly viewingAs = input<number>();
  readonly menuOptions = input<PopoverMenuItem[]>([]);
  /** Draws the card as the top of a stack, for a series. */
  readonly stacked = input(false);
  /**
   * Set for an accepted meeting. The card then shows the viewer's notes and tags, and its pictures link to the people.
   */
  readonly confirmed = input(false, { transform: booleanAttribute });
  readonly userIconClicked = output<number>();

  protected readonly singlePerson = computed(() => counterpartOf(this.meeting(), this.viewingAs()));
  protected readonly role = computed(() =>
    [this.singlePerson()?.job_title, this.singlePerson()?.company].filter(Boolean).join(' | '),
  );
  protected readonly filteredMenuOptions = computed(() => this.menuOptions().filter(({ hidden }) => !hidden));

  protected openContextMenu(event: Event): void {
    this.popoverMenu.openMenu({ event, items: this.filteredMenuOptions() });
  }
}
