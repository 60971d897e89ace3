import { Service } from '@angular/core';
import { WriteQueue } from '@core/data/writing/write-queue';

/**
 * Queues all changes to notes, from all screens, with the note's id as the key. Sends the changes to one note one after
 * the other, each based on the result of the previous one. In parallel, they would undo each other.
 */
@Service()
export class NoteWriteQueue extends WriteQueue {}
