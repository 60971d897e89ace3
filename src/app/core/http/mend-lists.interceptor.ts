import { HttpResponse, type HttpInterceptorFn } from '@angular/common/http';
import { tap } from 'rxjs';
import { mendLists } from '../api/mend-lists';

export const mendListsInterceptor: HttpInterceptorFn = (request, next) =>
  next(request).pipe(tap((event) => event instanceof HttpResponse && mendLists(event.body)));
