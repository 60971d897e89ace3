import { Service } from '@angular/core';
import { WriteQueue } from '@core/data/writing/write-queue';

/**
 * The queue for the user's changes to meetings. Load the lists through this queue, too. Otherwise, a response from
 * before a change would undo that change on the screen.
 */
@Service()
export class MeetingWriteQueue extends WriteQueue {}
