import { Service } from '@angular/core';
import { WriteQueue } from '@core/writing/write-queue';

/** One for all places that show polls: of two answers to a poll, the one given last must also arrive last. */
@Service()
export class PollAnswerQueue extends WriteQueue {}
