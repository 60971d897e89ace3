import type { Params } from '@angular/router';
import { parseWholeId } from '@core/api/api-path';
import type { PollContext } from './poll.model';

/** The object that a page's address asks its polls to be answered in. */
export function pollContextOf({ sessionId, contentType }: Params): Required<PollContext> {
  return {
    objectId: parseWholeId(sessionId) ?? null,
    contentType: typeof contentType === 'string' ? contentType : null,
  };
}
