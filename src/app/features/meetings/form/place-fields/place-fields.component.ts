import { Component, computed, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import type { MeetingLocation, MeetingPageConfig } from '../../data/meeting.model';
import { MeetingTypeEnum, VirtualPlatformEnum } from '../../data/meeting.wire';
import type { MeetingFieldValues } from '../meeting-field-values';
import type { MeetingFields } from '../meeting-fields';

/** The fields for a meeting's place: at the venue, in a video call or in a networking room. */
@Component({
  selector: 'pv-meeting-place-fields',
  imports: [ReactiveFormsModule, TranslatePipe],
  templateUrl: './place-fields.component.html',
  styleUrl: './place-fields.component.scss',
})
export class MeetingPlaceFieldsComponent {
  readonly controls = input.required<MeetingFields['controls']>();
  readonly values = input.required<MeetingFieldValues>();
  readonly meetingType = input.required<MeetingFieldValues['meeting_type']>();
  /** The type that the event allows. `undefined` until the event's settings are loaded. */
  readonly allowedType = input<MeetingPageConfig['meeting_type']>();
  readonly locations = input.required<readonly MeetingLocation[]>();
  readonly rooms = input.required<readonly { id: number; name: string }[]>();

  protected readonly Type = MeetingTypeEnum;
  protected readonly videoMeeting = VirtualPlatformEnum.VideoBreakOut;
  protected readonly types = computed(() => [this.allowedType(), this.meetingType()]);
}
