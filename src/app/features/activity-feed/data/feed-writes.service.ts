import { Service } from '@angular/core';
import { WriteQueue } from '@core/data/writing/write-queue';

/**
 * The queue for all changes to posts and comments. Reads go through this queue too, because an outdated response could
 * undo a change.
 */
@Service()
export class FeedWritesService extends WriteQueue {}
