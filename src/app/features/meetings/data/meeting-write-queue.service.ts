import { Service } from '@angular/core';
import { WriteQueue } from '@core/data/writing/write-queue';

/**
 * The queue of all that the user does to meetings. The lists are read through it too, so that an answer from before a
 * change does not undo it on the screen.
 */
@Service()
export class MeetingWriteQueue extends WriteQueue {}
