import { Component, inject, input, output } from '@angular/core';
import type { PersonActionContext } from '@features/people/data/person-action-rules';
import { PersonActionService } from '@features/people/data/person-action.service';
import type { ContactablePerson } from '@features/people/data/person.model';
import { OnlineStatusComponent } from '@features/people/ui/online-status/online-status.component';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { IfAuthenticatedDirective } from '@shared/directives/if-authenticated.directive';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';

@Component({
  selector: 'pv-company-detail-representatives',
  imports: [
    BusyDirective,
    IfAuthenticatedDirective,
    OnlineStatusComponent,
    PersonIconComponent,
    PersonNameComponent,
    TranslatePipe,
  ],
  templateUrl: './company-detail-representatives.component.html',
  styleUrl: './company-detail-representatives.component.scss',
})
export class CompanyDetailRepresentativesComponent {
  readonly representatives = input.required<readonly ContactablePerson[]>();
  readonly app = input<PersonActionContext['app']>();
  readonly loggedInUser = input<PersonActionContext['me']>();

  readonly representativeView = output<number>();
  readonly representativeMessage = output<number>();
  readonly representativeCall = output<ContactablePerson>();

  protected readonly personActions = inject(PersonActionService);

  protected canMessage({ id, chat_enabled }: ContactablePerson): boolean {
    const me = this.loggedInUser();
    return !!this.app()?.can_chat && !!me?.chat_enabled && !!chat_enabled && id !== me.id;
  }

  /** Also true for users who aren't logged in. For them, the button opens the login prompt. */
  protected canCall({ id, accepts_video_calls }: ContactablePerson): boolean {
    return !!this.app()?.enable_delegate_video_calls && !!accepts_video_calls && id !== this.loggedInUser()?.id;
  }
}
