import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { Note, NoteType } from './note.model';

export const NotesListPageActions = createActionGroup({
  source: 'Notes List Page',
  events: {
    'Enter Page': emptyProps(),
    'Select Note Type': props<{ noteType: NoteType }>(),
    'Select Note': props<{ noteId: number }>(),
    'Delete Notes': props<{ noteIds: number[] }>(),
    'Delete Note': props<{ id: number }>(),
    'Email Notes': emptyProps(),
    'Create Note': emptyProps(),
    'Leave Page': emptyProps(),
  },
});

export const NotePageActions = createActionGroup({
  source: 'Note Page',
  events: {
    'Enter Page': props<{ noteId: number }>(),
    'Image Upload Start': emptyProps(),
    'Image Upload Failure': emptyProps(),
    'Image Upload Success': props<{ imageUrl: string; noteId: number }>(),
    'Delete Note Image': props<{ imageUrl: string; noteId: number }>(),
    'Submit Note': props<{ noteId: number }>(),
    'Select Session': props<{ sessionId: number }>(),
    'Leave Page': emptyProps(),
  },
});

export const NotesApiActions = createActionGroup({
  source: 'Notes Api',
  events: {
    'Load Notes List Page Data Success': props<{ notes: Note[] }>(),
    'Load Notes List Page Data Failure': props<{ error: unknown }>(),
    'Load Note Page Data Success': props<{ notes: Note[] }>(),
    'Load Note Page Data Failure': props<{ error: unknown }>(),
    'Note Not Found': emptyProps(),
    'Update Note Images Success': props<{ note: Note }>(),
    'Update Note Images Failure': props<{ error: unknown; noteId: number }>(),
    'Submit Note Success': props<{ note: Note }>(),
    'Submit Note Failure': props<{ error: unknown; noteId: number }>(),
    'Delete Note Success': props<{ id: number }>(),
    'Delete Note Failure': props<{ error: unknown }>(),
    'Email Notes Success': emptyProps(),
    'Email Notes Failure': props<{ error: unknown }>(),
    'Create Note Success': props<{ note: Note }>(),
    'Create Note Failure': props<{ error: unknown }>(),
    'Delete Note Image Success': props<{ note: Note }>(),
    'Delete Note Image Failure': props<{ error: unknown }>(),
  },
});
