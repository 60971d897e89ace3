import { Service } from '@angular/core';
import { WriteQueue } from '@core/data/writing/write-queue';

/**
 * The queue for changes to notes, shared by all pages. The key is the note's id. Sends the changes to a note one after
 * the other, each based on the result of the previous change. Parallel changes would undo each other.
 */
@Service()
export class NoteWriteQueue extends WriteQueue {}
