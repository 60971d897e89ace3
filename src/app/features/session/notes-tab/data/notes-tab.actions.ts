import type { SessionRecord } from '@features/agenda/data/session.model';
import type { NoteDraftId } from '@features/notes/data/note-drafts';
import type { Note } from '@features/notes/data/note.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';

export const AgendaSessionNotesTabActions = createActionGroup({
  source: 'Agenda Session Notes Tab',
  events: {
    'Initialise Component': props<{ sessionId: number }>(),
    'View Note': props<{ noteId: number }>(),
    'Create Note': props<{ sessionId: number }>(),
    'Navigate To List': emptyProps(),
    'Save Note': props<{ session: SessionRecord; formId: number; draftId: NoteDraftId }>(),
    /** Does nothing for a note without unsaved changes. */
    'Auto Save Note': props<{ noteId: number }>(),
    'Start Delete Mode': emptyProps(),
    'Stop Delete Mode': emptyProps(),
    'Toggle Note Selection For Delete': props<{ noteId: number }>(),
    'Delete Selected Notes': emptyProps(),
    'Delete Selected Note': emptyProps(),
    'Delete Note': props<{ id: number }>(),
    'Email Notes': emptyProps(),
  },
});

/** The id of a new note's draft, and the id of the stored note that it has become. */
export interface CreatedNoteIds {
  draftId: NoteDraftId;
  noteId: number;
}

export const AgendaSessionNotesTabApiActions = createActionGroup({
  source: 'Agenda Session Notes Tab Api',
  events: {
    /** `created` is set if the server has already stored the new note that is open, and only the response was lost. */
    'Fetch Notes Success': props<{ notes: Note[]; created?: CreatedNoteIds }>(),
    'Fetch Notes Failure': props<{ error: unknown }>(),
    'Auto Save Note Success': props<{ note: Note }>(),
    'Save Note Success': props<{ note: Note; formId: number; draftId: NoteDraftId }>(),
  },
});
