import { Service } from '@angular/core';
import { WriteQueue } from '@core/data/writing/write-queue';

/**
 * Every change to a note goes through this queue, from whichever screen, under the note's id. Those of one note take
 * turns, and each starts from what the one before has stored. If they overlapped, they would undo each other.
 */
@Service()
export class NoteWriteQueue extends WriteQueue {}
