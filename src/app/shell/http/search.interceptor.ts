import { HttpResponse, type HttpEvent, type HttpInterceptorFn } from '@angular/common/http';
import type { TablePage } from '@core/api/http/api.model';
import { spellingsOf } from '@core/util/text/other-spellings';
import { of, switchMap } from 'rxjs';

/**
 * If a search finds nothing, searches for other spellings of the text, because the server compares letter by letter.
 */
export const searchInterceptor: HttpInterceptorFn = (request, next) => {
  const text = request.params.get('search');
  if (!text) return next(request);
  const [plain = '', ...others] = spellingsOf(text);
  const search$ = (search: string) => next(request.clone({ setParams: { search } }));
  return others.reduce(
    (response$, other) => response$.pipe(switchMap((event) => (hasFoundNothing(event) ? search$(other) : of(event)))),
    search$(plain),
  );
};

function hasFoundNothing(event: HttpEvent<unknown>): boolean {
  if (!(event instanceof HttpResponse)) return false;
  const body = event.body as unknown[] | Partial<TablePage<unknown>> | null;
  return Array.isArray(body) ? body.length === 0 : body?.count === 0;
}
