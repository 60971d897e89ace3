import { Component, inject, input } from '@angular/core';
import { injectIsPartVisible } from '@core/people/people-visibility.token';
import { TranslatePipe } from '@ngx-translate/core';
import { ActionPopoverDirective } from '@shared/action-popover/action-popover.directive';
import { IfAuthenticatedDirective } from '@shared/directives/if-authenticated.directive';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import { PersonActionService } from '../../data/person-action.service';
import type { ContactablePerson } from '../../data/person.model';
import { OnlineStatusComponent } from '../online-status/online-status.component';
import { PersonHeaderButtonComponent } from '../person-header-button/person-header-button.component';
import { PersonHeaderAction, type PersonHeaderActions } from './person-header-action';

/** The header of a person's page, or of a chat with a person. Shows who the person is, and buttons to contact them. */
@Component({
  selector: 'pv-person-header',
  imports: [
    ActionPopoverDirective,
    IfAuthenticatedDirective,
    OnlineStatusComponent,
    PersonHeaderButtonComponent,
    PersonIconComponent,
    PersonNameComponent,
    TranslatePipe,
  ],
  templateUrl: './person-header.component.html',
  styleUrl: './person-header.component.scss',
})
export class PersonHeaderComponent {
  readonly person = input.required<ContactablePerson | null | undefined>();
  /** `null` and `undefined` hide the whole row of buttons. */
  readonly actions = input<PersonHeaderActions | null | undefined>({});

  protected readonly isPartVisible = injectIsPartVisible(this.person);
  protected readonly Action = PersonHeaderAction;
  protected readonly personActions = inject(PersonActionService);
  protected readonly allowedActions = this.personActions.getAllowedActions(this.person);
}
