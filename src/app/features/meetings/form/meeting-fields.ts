import { FormControl, FormGroup, Validators, type ValidatorFn } from '@angular/forms';
import { draftOf, MESSAGE_LENGTH, type MeetingDraft } from './meeting-draft';

export type MeetingFields = FormGroup<{ [Name in keyof MeetingDraft]: FormControl<MeetingDraft[Name]> }>;

export function createMeetingFields(): MeetingFields {
  const defaults = draftOf();
  const field = <Name extends keyof MeetingDraft>(name: Name, validators?: ValidatorFn) =>
    new FormControl<MeetingDraft[Name]>(defaults[name], { nonNullable: true, validators });

  return new FormGroup({
    subject: field('subject'),
    meeting_type: field('meeting_type'),
    virtual_meeting_place: field('virtual_meeting_place'),
    location_id: field('location_id'),
    suggested_meeting_place: field('suggested_meeting_place'),
    date: field('date'),
    time: field('time'),
    recurrence_pattern: field('recurrence_pattern'),
    last_spawn_date: field('last_spawn_date'),
    invite_message: field('invite_message', Validators.maxLength(MESSAGE_LENGTH)),
  });
}
