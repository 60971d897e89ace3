import { Service } from '@angular/core';
import { WriteQueue } from '@core/data/writing/write-queue';

/**
 * The queue for changes to notes, shared by all pages. For each change, set `key` to the note's id, and set `enqueue`.
 * The change then waits for the previous change to this note, and can be based on its result. Parallel changes would
 * undo each other.
 */
@Service()
export class NoteWriteQueue extends WriteQueue {}
