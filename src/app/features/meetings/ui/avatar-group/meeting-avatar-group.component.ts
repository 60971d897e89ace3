import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { fullName } from '@core/people/full-name';
import { TranslatePipe } from '@ngx-translate/core';
import { TooltipDirective } from '@shared/directives/tooltip.directive';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import type { MeetingCompany, MeetingInvitee } from '../../data/meeting.model';
import { getUserIcon, inviteesExcept } from '../../data/participants';
import { CompanyIconComponent, type AvatarSize } from '../company-icon.component';

const VISIBLE_BESIDE_COMPANY = 3;
const MOST_USERS_WITHOUT_COUNT = 6;

/** A row with the meeting's other participants, each marked with their response. */
@Component({
  selector: 'pv-meeting-avatar-group',
  imports: [CompanyIconComponent, PersonIconComponent, TooltipDirective, TranslatePipe],
  templateUrl: './meeting-avatar-group.component.html',
  styleUrl: './meeting-avatar-group.component.scss',
  host: { '[style.--avatar-count]': 'people().length' },
})
export class MeetingAvatarGroupComponent {
  readonly users = input.required<MeetingInvitee[]>();
  readonly viewingAs = input<number>();
  readonly company = input<MeetingCompany | null>();
  readonly visibleCount = input(5);
  readonly avatarSize = input<AvatarSize>('medium');
  /** Set if a tap on a picture opens the person's page. */
  readonly linked = input(false, { transform: booleanAttribute });
  readonly userIconClicked = output<number>();

  private readonly others = computed(() => inviteesExcept(this.viewingAs(), this.users()));

  protected readonly people = computed(() =>
    this.others()
      .slice(0, this.company() ? VISIBLE_BESIDE_COMPANY : this.visibleCount())
      .map((user) => ({ user, name: fullName(user), answer: getUserIcon(user) })),
  );
  protected readonly overflow = computed(() =>
    this.users().length > MOST_USERS_WITHOUT_COUNT ? this.others().length - this.people().length : 0,
  );
}
