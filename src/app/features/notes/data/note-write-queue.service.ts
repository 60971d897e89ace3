import { Service } from '@angular/core';
import { WriteQueue } from '@core/data/writing/write-queue';

/**
 * The queue for changes to notes, shared by all pages. Pass it to `write`, with the note's id as the `key`, and with
 * `enqueue`. A change then waits for the previous change to the same note, and can be based on its result. Parallel
 * changes would undo each other.
 */
@Service()
export class NoteWriteQueue extends WriteQueue {}
