import type { SessionRecord } from '@features/agenda/data/session.model';
import type { Note, NoteContent } from '@features/notes/data/note.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';

export const AgendaSessionNotesTabActions = createActionGroup({
  source: 'Agenda Session Notes Tab',
  events: {
    'Initialise Component': emptyProps(),
    'View Note': props<{ noteId: number }>(),
    'Create Note': props<{ sessionId: number; content?: NoteContent }>(),
    'Edit Note': props<{ title: string; body: string }>(),
    'Navigate To List': emptyProps(),
    /** The form has left the screen, for whatever reason. */
    'Close Form': props<{ formId: number; sessionId?: number }>(),
    'Save Note': props<{ session: SessionRecord; formId: number; noteId: number | null }>(),
    'Auto Save Note': props<{ noteId: number }>(),
    'Start Delete Mode': emptyProps(),
    'Stop Delete Mode': emptyProps(),
    'Toggle Note Selection For Delete': props<{ noteId: number }>(),
    'Delete Selected Notes': emptyProps(),
    'Delete Selected Note': emptyProps(),
    'Delete Note': props<{ id: number }>(),
    'Email Notes': emptyProps(),
    'Image Upload Start': emptyProps(),
    'Image Delete': props<{ imageUrl: string }>(),
    'Image Upload Success': props<{ imageUrl: string }>(),
    'Image Upload Failure': emptyProps(),
  },
});

/** The server's copy, and what it was sent: the user may have typed on since. */
export interface SavedNote {
  note: Note;
  sent: NoteContent;
}

export const AgendaSessionNotesTabApiActions = createActionGroup({
  source: 'Agenda Session Notes Tab Api',
  events: {
    'Fetch Notes Success': props<{ notes: Note[]; saving: number[] }>(),
    'Fetch Notes Failure': props<{ error: unknown }>(),
    'Auto Save Note Success': props<SavedNote>(),
    'Auto Save Note Failure': props<{ error: unknown }>(),
    'Save Note Success': props<SavedNote & { formId: number }>(),
    'Save Note Failure': props<{ error: unknown; formId: number }>(),
    'Create Note Success': props<SavedNote & { formId: number }>(),
    'Create Note Failure': props<{ error: unknown; formId: number }>(),
    'Delete Note Success': props<{ id: number }>(),
    'Delete Note Failure': props<{ error: unknown }>(),
    'Email Notes Success': emptyProps(),
    'Email Notes Failure': props<{ error: unknown }>(),
  },
});
