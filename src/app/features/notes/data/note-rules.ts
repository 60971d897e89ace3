import { americanOrDeviceLanguage } from '@core/util/text/device-language';
import { NoteTypeEnum, type Note, type NoteType } from './note.model';

/**
 * Returns the notes of one tab. The sessions tab has all notes that are attached to a record, even if their
 * `content_type` isn't "session".
 */
export function notesOfType(notes: readonly Note[], type: NoteType): Note[] {
  return notes.filter((note) => type === NoteTypeEnum.all || !!note.content_object === (type === NoteTypeEnum.session));
}

export function isSessionNote({ content_type }: Note): boolean {
  return content_type === NoteTypeEnum.session;
}

export function newestFirst(a: Note, b: Note): number {
  return Date.parse(b.created) - Date.parse(a.created);
}

export function upsertNote(notes: readonly Note[], note: Note): Note[] {
  return notes.some(({ id }) => id === note.id)
    ? notes.map((existing) => (existing.id === note.id ? note : existing))
    : [...notes, note];
}

const DAY = new Intl.DateTimeFormat(americanOrDeviceLanguage(), { month: 'short', day: '2-digit' });
const CLOCK = new Intl.DateTimeFormat(americanOrDeviceLanguage(), { hour: '2-digit', minute: '2-digit' });

/** Returns, for example, "Mar 05 / 02:30PM - 03:45PM" in local time. Empty if the start or the end is missing. */
export function sessionTimeText({ content_object }: Note): string {
  const start = Date.parse(content_object?.start ?? '');
  const end = Date.parse(content_object?.end ?? '');
  if (Number.isNaN(start + end)) return '';
  const clock = (instant: number) => CLOCK.format(instant).replace(/\s/g, '');
  return `${DAY.format(start)} / ${clock(start)} - ${clock(end)}`;
}
