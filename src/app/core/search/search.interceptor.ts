import type { HttpInterceptorFn } from '@angular/common/http';
import { plainSpelling } from './spelling';

/** The server compares letter by letter, so it is asked for the spelling that most texts are stored in. */
export const searchInterceptor: HttpInterceptorFn = (request, next) => {
  const typed = request.params.get('search');
  return next(typed ? request.clone({ setParams: { search: plainSpelling(typed) } }) : request);
};
