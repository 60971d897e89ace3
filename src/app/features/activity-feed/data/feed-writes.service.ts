import { Service } from '@angular/core';
import { WriteQueue } from '@core/writing/write-queue';

/** All changes to posts and comments, so that a list read meanwhile takes none of them away. */
@Service()
export class FeedWritesService extends WriteQueue {}
