import type { Params } from '@angular/router';
import { parseWholeId } from '@core/api/api-path';
import type { PollContext } from './poll.model';

/** The session, or another object, to which the answers on a page belong. The page's address names it. */
export function pollContextOf({ sessionId, contentType }: Params): Required<PollContext> {
  return {
    objectId: parseWholeId(sessionId) ?? null,
    contentType: typeof contentType === 'string' ? contentType : null,
  };
}
