import { convertToParamMap, type Params } from '@angular/router';
import { parseWholeId } from '@core/api/http/api-path';
import type { PollContext } from './poll.model';

/** The session, or another object, to which the answers on a page belong. The page's address names it. */
export function pollContextOf(params: Params): Required<PollContext> {
  // A link within the event's texts gives each parameter as a list.
  const query = convertToParamMap(params);
  return { objectId: parseWholeId(query.get('sessionId')) ?? null, contentType: query.get('contentType') };
}
