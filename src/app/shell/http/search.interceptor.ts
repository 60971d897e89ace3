import { HttpResponse, type HttpEvent, type HttpInterceptorFn } from '@angular/common/http';
import type { TablePage } from '@core/api/http/api.model';
import { spellingsOf } from '@core/util/text/other-spellings';
import { of, switchMap } from 'rxjs';

/** The server compares letter by letter. If it finds nothing, it is asked for the text's other spellings. */
export const searchInterceptor: HttpInterceptorFn = (request, next) => {
  const typed = request.params.get('search');
  if (!typed) return next(request);
  const [plain = '', ...others] = spellingsOf(typed);
  const ask = (search: string) => next(request.clone({ setParams: { search } }));
  return others.reduce(
    (answer$, other) => answer$.pipe(switchMap((event) => (hasFoundNothing(event) ? ask(other) : of(event)))),
    ask(plain),
  );
};

function hasFoundNothing(event: HttpEvent<unknown>): boolean {
  if (!(event instanceof HttpResponse)) return false;
  const found = event.body as unknown[] | Partial<TablePage<unknown>> | null;
  return Array.isArray(found) ? found.length === 0 : found?.count === 0;
}
