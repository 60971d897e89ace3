import { Service } from '@angular/core';
import { WriteQueue } from '@core/writing/write-queue';

/** What the user does to meetings while the lists are read. */
@Service()
export class MeetingWritesService extends WriteQueue {}
