import { Component, inject, input, output } from '@angular/core';
import { PersonActionService } from '@features/people/data/person-action.service';
import { PeopleCardComponent } from '@features/people/ui/people-card/people-card.component';
import { ActionPopoverService } from '@shared/action-popover/action-popover.service';
import { IconComponent } from '@shared/icon/icon.component';
import { GlyphButtonComponent } from '../../ui/glyph-button.component';
import type { BadgeContact } from '../data/badge.model';

@Component({
  selector: 'pv-user-badge-contact-card',
  imports: [GlyphButtonComponent, IconComponent, PeopleCardComponent],
  template: `
    <pv-people-card
      displayActions
      displayMoreButton
      [person]="contact()"
      (moreButtonClicked)="moreClicked.emit($event)"
    >
      @if (allowedActions().chat) {
        <pv-glyph-button
          glyph="chat"
          label="USER_BADGE_CONTACTS_CARD_CHAT_HINT"
          [tooltipDelay]="hintDelay"
          [busy]="people.isOpeningChat(contact())"
          (pressed)="people.chat(contact())"
        />
      }
      @if (contact().phone; as phone) {
        <pv-glyph-button
          glyph="phone"
          label="USER_BADGE_CONTACTS_CARD_CALL_HINT"
          [tooltipDelay]="hintDelay"
          (pressed)="popovers.display('phone', phone, $event)"
        />
      }
      @if (contact().email; as email) {
        <pv-glyph-button
          glyph="mail"
          label="USER_BADGE_CONTACTS_CARD_EMAIL_HINT"
          [tooltipDelay]="hintDelay"
          (pressed)="popovers.display('email', email, $event)"
        />
      }
      @if (contact().website; as website) {
        <pv-glyph-button
          label="USER_BADGE_CONTACTS_CARD_WEBSITE_HINT"
          [tooltipDelay]="hintDelay"
          (pressed)="popovers.display('website', website, $event)"
        >
          <pv-svg-icon name="website" />
        </pv-glyph-button>
      }
      @if (allowedActions().videoCall) {
        <pv-glyph-button
          glyph="video_camera_front"
          label="USER_BADGE_CONTACTS_CARD_VIDEO_CALL_HINT"
          [tooltipDelay]="hintDelay"
          [busy]="people.isCalling(contact())"
          (pressed)="people.videoCall(contact())"
        />
      }
    </pv-people-card>
  `,
  styles: `
    @use 'colours';

    pv-glyph-button {
      color: colours.on-card(accent);
    }
  `,
})
export class UserBadgeContactCardComponent {
  protected readonly people = inject(PersonActionService);
  protected readonly popovers = inject(ActionPopoverService);
  protected readonly hintDelay = 500;

  readonly contact = input.required<BadgeContact>();
  readonly moreClicked = output<MouseEvent>();

  protected readonly allowedActions = this.people.getAllowedActions(this.contact);
}
