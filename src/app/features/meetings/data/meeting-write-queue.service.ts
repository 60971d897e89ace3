import { Service } from '@angular/core';
import { WriteQueue } from '@core/data/writing/write-queue';

/**
 * The queue for the user's changes to meetings. The lists are also loaded through it. Otherwise, a response from before
 * a change would undo that change on the screen.
 */
@Service()
export class MeetingWriteQueue extends WriteQueue {}
