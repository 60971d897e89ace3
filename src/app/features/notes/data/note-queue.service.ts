import { inject, Service } from '@angular/core';
import { CurrentLoginService } from '@core/authentication/current-login.service';
import {
  AsyncSubject,
  concat,
  concatMap,
  defer,
  EMPTY,
  finalize,
  ignoreElements,
  of,
  tap,
  type Observable,
} from 'rxjs';
import type { Note } from './note.model';

/**
 * A save sends the whole note, so two that overlap would undo each other. Whichever screen they come from,
 * the writes of one note take turns here, each from the copy that the one before left.
 */
@Service()
export class NoteQueueService {
  private readonly login = inject(CurrentLoginService);
  /** By note: the copy that its last queued write leaves behind, whether it succeeds or not. */
  private readonly tails = new Map<number, Observable<Note>>();

  /** Queues at once. `note` is the starting point only when nothing is queued for it. */
  inTurn<Result extends { note: Note }>(note: Note, write: (latest: Note) => Observable<Result>): Observable<Result> {
    const isSameLogin = this.login.mark();
    const before$ = this.tails.get(note.id) ?? of(note);
    const tail = new AsyncSubject<Note>();
    const result = new AsyncSubject<Result>();
    this.tails.set(note.id, tail);

    before$
      .pipe(
        tap((latest) => tail.next(latest)),
        concatMap((latest) => (isSameLogin() ? write(latest) : EMPTY)),
        tap((written) => tail.next(written.note)),
        finalize(() => {
          if (this.tails.get(note.id) === tail) this.tails.delete(note.id);
          tail.complete();
        }),
      )
      .subscribe(result);
    return result;
  }

  /** Holds a read back until the queued writes are done, or it would bring their old text. */
  afterWrites<Value>(read$: Observable<Value>): Observable<Value> {
    return defer(() => concat(concat(...this.tails.values()).pipe(ignoreElements()), read$));
  }
}
