import { HttpResponse, type HttpInterceptorFn } from '@angular/common/http';
import { normaliseLists } from '@core/api/http/normalise-lists';
import { tap } from 'rxjs';

export const normaliseListsInterceptor: HttpInterceptorFn = (request, next) =>
  next(request).pipe(tap((event) => event instanceof HttpResponse && normaliseLists(event.body)));
