import { Service } from '@angular/core';
import { WriteQueue } from '@core/data/writing/write-queue';

/** The queue of all changes to posts and comments. The list is read through it too, or an old answer could undo one. */
@Service()
export class FeedWritesService extends WriteQueue {}
