import { Service } from '@angular/core';
import { WriteQueue } from '@core/writing/write-queue';

/**
 * Two changes that overlap would undo each other. Whichever screen they come from, those of one note take turns here, named
 * by its id, and each starts from what the one before has stored.
 */
@Service()
export class NoteWritesService extends WriteQueue {}
