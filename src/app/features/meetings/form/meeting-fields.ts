import { FormControl, FormGroup, Validators, type ValidatorFn } from '@angular/forms';
import { fieldValuesOf, MAX_MESSAGE_LENGTH, type MeetingFieldValues } from './meeting-field-values';

export type MeetingFields = FormGroup<{ [Name in keyof MeetingFieldValues]: FormControl<MeetingFieldValues[Name]> }>;

export function createMeetingFields(): MeetingFields {
  const defaults = fieldValuesOf();
  const field = <Name extends keyof MeetingFieldValues>(name: Name, validators?: ValidatorFn) =>
    new FormControl<MeetingFieldValues[Name]>(defaults[name], { nonNullable: true, validators });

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
    invite_message: field('invite_message', Validators.maxLength(MAX_MESSAGE_LENGTH)),
  });
}
