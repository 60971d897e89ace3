import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { isDeepEqual } from '@core/collections/is-deep-equal';
import { injectDrafts } from '@core/drafts/drafts';
import { StepwiseWrites } from '@core/http/unanswered-writes.service';
import { ifStored, isAnswerLost } from '@core/writing/answered';
import { defer, map, of, switchMap, tap, throwError, type Observable } from 'rxjs';
import { contentOf, injectNoteDrafts, isSameContent, newNoteIn, type NoteDraftId } from './note-drafts';
import { NoteWritesService } from './note-writes.service';
import type { Note, NoteContent } from './note.model';
import { NotesApiService } from './notes-api.service';

/**
 * Reads and saves notes that their user may have open on several devices. What is read goes into the drafts, and a change
 * starts from what the server holds by then.
 */
@Service()
export class NotesSyncService {
  private readonly api = inject(NotesApiService);
  private readonly appName = injectAppName();
  private readonly drafts = injectNoteDrafts();
  /**
   * What was sent and has not been answered. If the server turns out to have exactly this, it has stored it, and no
   * other device has changed the note.
   */
  private readonly unanswered = injectDrafts<NoteContent, NoteDraftId>('unanswered notes');
  private readonly underWay = inject(StepwiseWrites);
  private readonly writes = inject(NoteWritesService);

  read(): Observable<Note[]> {
    const notes$ = this.writes.upToDate(defer(() => this.api.getNotes(this.appName())));
    return this.writes.letThrough(notes$).pipe(tap((notes) => notes.forEach((note) => this.openDraft(note))));
  }

  save(noteId: number): Observable<Note> {
    return this.change(noteId, (note) => {
      const content = this.openDraft(note);
      this.unanswered.set(noteId, content);
      return content;
    }).pipe(tap((note) => this.onStored(noteId, note)));
  }

  /** Sends what differs from the stored note, and nothing else. */
  change(noteId: number, changeOf: (stored: Note) => Partial<NoteContent>): Observable<Note> {
    const change$ = this.api.getNotes(this.appName()).pipe(
      switchMap((notes) => {
        const note = notes.find(({ id }) => id === noteId);
        if (!note) return throwError(() => new Error('The note has been deleted.'));
        const stored = contentOf(note);
        const changes = Object.entries(changeOf(note)).filter(
          ([name, value]) => !isDeepEqual(value, stored[name as keyof NoteContent]),
        );
        return changes.length > 0 ? this.api.updateNote(this.appName(), noteId, Object.fromEntries(changes)) : of(note);
      }),
    );
    // A page may save as it closes. The next event opens, or the app loads anew, only once that is through.
    return this.underWay.follow(change$);
  }

  /** Stores a session's new note, once. `held` are the notes that were there before. */
  create(sessionId: number, content: NoteContent, attachment: Partial<Note>, held: readonly Note[]): Observable<Note> {
    const record = newNoteIn(sessionId);
    const create$ = defer(() => {
      this.unanswered.set(record, content);
      return this.api.createNote(this.appName(), { ...content, app: this.appName(), ...attachment }, held);
    }).pipe(
      tap({
        next: (note) => this.onStored(record, note),
        error: (error) => {
          if (!isAnswerLost(error)) this.unanswered.delete(record);
        },
      }),
    );
    const stored$ = this.api.getNotes(this.appName()).pipe(map((notes) => this.findCreated(sessionId, notes)));
    return (this.unanswered.get(record) ? ifStored(stored$) : of(undefined)).pipe(
      switchMap((note) => (note ? of(note) : create$)),
    );
  }

  /** Finds a session's new note that was stored after all, although the answer was lost or the page had gone. */
  findCreated(sessionId: number, notes: readonly Note[]): Note | undefined {
    const record = newNoteIn(sessionId);
    const sent = this.unanswered.get(record);
    const created = sent && notes.find((note) => note.object_id === sessionId && isSameContent(note, sent));
    if (created) this.onStored(record, created);
    return created;
  }

  /** What has been typed since the note was sent stays a draft, as a change to the stored note. */
  private onStored(record: NoteDraftId, note: Note): void {
    const sent = this.unanswered.get(record);
    if (!sent) return;
    this.unanswered.delete(record);
    this.drafts.onSaved(record, sent, contentOf(note));
    const typed = this.drafts.get(record);
    if (!typed || record === note.id) return;
    this.drafts.delete(record);
    this.drafts.set(note.id, typed, contentOf(note));
  }

  /** Gives what the user sees of a note that has just been read: what is stored, with their unsaved changes. */
  private openDraft(note: Note): NoteContent {
    const sent = this.unanswered.get(note.id);
    if (sent && isSameContent(note, sent)) this.onStored(note.id, note);
    return this.drafts.open(note.id, contentOf(note));
  }
}
