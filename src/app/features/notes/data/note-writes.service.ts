import { Service } from '@angular/core';
import { WriteQueue } from '@core/writing/write-queue';

/**
 * A save sends the whole note, so two that overlap would undo each other. Whichever screen they come from, the changes
 * of one note take turns here, named by its id, and each starts from the copy that the store holds by then.
 */
@Service()
export class NoteWritesService extends WriteQueue {}
