import { convertToParamMap, type Params } from '@angular/router';
import { parseWholeId } from '@core/api/http/api-path';
import type { PollContext } from './poll.model';

/** Reads from the URL's query which session or other object the page's answers belong to. */
export function pollContextOf(params: Params): Required<PollContext> {
  // `UrlUtilityService` passes each parameter as an array if a link in an organiser's text opens the page.
  // `convertToParamMap` reads arrays, too.
  const query = convertToParamMap(params);
  return { objectId: parseWholeId(query.get('sessionId')) ?? null, contentType: query.get('contentType') };
}
