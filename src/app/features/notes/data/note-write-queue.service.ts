import { Service } from '@angular/core';
import { WriteQueue } from '@core/data/writing/write-queue';

/**
 * The queue for changes to notes, shared by all pages. The key is the note's id. Each change to a note waits for the
 * previous change, and is based on its result, because parallel changes would undo each other.
 */
@Service()
export class NoteWriteQueue extends WriteQueue {}
