import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { PersonActionService } from '../../data/person-action.service';
import type { ContactablePerson } from '../../data/person.model';

/** Buttons for calls, chat and meetings at the bottom of a phone's screen. Empty if no button is allowed. */
@Component({
  selector: 'pv-person-footer',
  imports: [BusyDirective, TranslatePipe],
  template: `
    @for (button of buttons(); track button.run) {
      <button type="button" [pvBusy]="button.isBusy" (click)="personActions[button.run](person())">
        <span class="material-icons" aria-hidden="true">{{ button.icon }}</span>
        {{ button.label | translate }}
      </button>
    }
  `,
  styleUrl: './person-footer.component.scss',
})
export class PersonFooterComponent {
  readonly person = input.required<ContactablePerson>();

  protected readonly personActions = inject(PersonActionService);
  private readonly allowedActions = this.personActions.getAllowedActions(this.person);

  protected readonly buttons = computed(() => {
    const isBusy = {
      videoCall: this.personActions.isCalling(this.person()),
      chat: this.personActions.isOpeningChat(this.person()),
      meeting: false,
    };
    return BUTTONS.filter(({ rule }) => this.allowedActions()[rule]).map((button) => ({
      ...button,
      isBusy: isBusy[button.rule],
    }));
  });
}

const BUTTONS = [
  { rule: 'videoCall', run: 'videoCall', icon: 'videocam', label: 'PEOPLE_BUTTON_VIDEO' },
  { rule: 'chat', run: 'chat', icon: 'chat', label: 'PEOPLE_BUTTON_CHAT' },
  { rule: 'meeting', run: 'scheduleMeeting', icon: 'today', label: 'PEOPLE_BUTTON_SCHEDULE_MEETING' },
] as const;
