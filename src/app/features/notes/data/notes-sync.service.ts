import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { tryFindStored } from '@core/data/writing/send-or-find';
import { defer, map, of, skip, startWith, Subject, switchMap, tap, throttleTime, type Observable } from 'rxjs';
import { noteContentOf, EMPTY_NOTE, injectNoteDrafts, isSameContent, newNoteDraftId } from './note-drafts';
import { NoteWriteQueue } from './note-write-queue.service';
import type { Note, NoteContent } from './note.model';
import { NotesApiService } from './notes-api.service';

const MIN_RELOAD_INTERVAL_MS = 10_000;

/**
 * Loads and saves notes that the user may have open on several devices. Merges loaded notes into the drafts. Before
 * saving a change, fetches the note's latest version and applies the change to it. If the server rejects that fetch,
 * applies the change to the caller's `loadedNote` instead.
 */
@Service()
export class NotesSyncService {
  private readonly api = inject(NotesApiService);
  private readonly appName = injectAppName();
  private readonly drafts = injectNoteDrafts();
  private readonly writes = inject(NoteWriteQueue);

  private readonly fieldFocused$ = new Subject<void>();
  /**
   * Emits when the user focuses a note's field, but at most every 10 seconds, and not in the first 10 seconds after the
   * note was loaded.
   */
  readonly noteFocused$ = this.fieldFocused$.pipe(startWith(undefined), throttleTime(MIN_RELOAD_INTERVAL_MS), skip(1));

  onFieldFocus(): void {
    this.fieldFocused$.next();
  }

  read(): Observable<Note[]> {
    const notes$ = this.writes.readUpToDate(defer(() => this.api.getNotes(this.appName())));
    return this.writes
      .afterPendingWrites(notes$)
      .pipe(tap((notes) => notes.forEach((note) => this.drafts.rebase(note.id, noteContentOf(note)))));
  }

  save(noteId: number, loadedNote?: Note): Observable<Note> {
    return this.drafts.save(noteId, {
      read: () => this.readNote(noteId),
      fallback: loadedNote,
      contentOf: noteContentOf,
      send: (content, note) => (isSameContent(content, note) ? of(note) : this.update(note, content)),
    });
  }

  /** Changes the stored note, but doesn't save the user's draft. */
  updateStored(noteId: number, changeOf: (stored: Note) => Partial<NoteContent>, loadedNote?: Note): Observable<Note> {
    const current$ = this.drafts.readAndRebase(noteId, {
      read: () => this.readNote(noteId),
      fallback: loadedNote,
      contentOf: noteContentOf,
    });
    return current$.pipe(switchMap(({ current }) => this.update(current, changeOf(current))));
  }

  /**
   * Stores a session's new note without creating duplicates. `earlierNotes` are the notes that were already loaded. If
   * the response is lost, none of them is mistaken for the new note.
   */
  createNote(sessionId: number, attachment: Partial<Note>, earlierNotes: readonly Note[]): Observable<Note> {
    const draftId = newNoteDraftId(sessionId);
    const created$ = defer(() => this.api.getNotes(this.appName())).pipe(
      map((notes) => this.findCreatedNote(sessionId, notes)),
    );
    const create$ = this.drafts
      .save(draftId, {
        read: () => of(undefined),
        fallback: EMPTY_NOTE,
        contentOf: noteContentOf,
        send: (content) =>
          this.api.createNote(this.appName(), { ...content, app: this.appName(), ...attachment }, earlierNotes),
      })
      .pipe(tap((note) => this.drafts.move(draftId, note.id)));
    return (this.drafts.find(draftId)?.sent ? tryFindStored(created$) : of(undefined)).pipe(
      switchMap((note) => (note ? of(note) : create$)),
    );
  }

  /**
   * Returns a session's new note if the server has stored it, even if the response was lost or the user has left the
   * page.
   */
  findCreatedNote(sessionId: number, notes: readonly Note[]): Note | undefined {
    const draftId = newNoteDraftId(sessionId);
    const sent = this.drafts.find(draftId)?.sent;
    const created = sent && notes.find((note) => note.object_id === sessionId && isSameContent(note, sent));
    if (created) {
      this.drafts.onSaved(draftId, sent, noteContentOf(created));
      this.drafts.move(draftId, created.id);
    }
    return created;
  }

  private readNote(noteId: number): Observable<Note> {
    return this.api.getNotes(this.appName()).pipe(
      map((notes) => {
        const note = notes.find(({ id }) => id === noteId);
        if (!note) throw new Error('The note has been deleted.');
        return note;
      }),
    );
  }

  private update(note: Note, changes: Partial<NoteContent>): Observable<Note> {
    return this.api.updateNote(this.appName(), { ...note, ...changes });
  }
}
