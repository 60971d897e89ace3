import type { HttpInterceptorFn } from '@angular/common/http';
import { searchInterceptor } from '../search/search.interceptor';
import { authInterceptor } from './auth.interceptor';
import { bypassCacheInterceptor } from './bypass-cache.interceptor';
import { earlyAnswerInterceptor } from './early-answer.interceptor';
import { errorDialogInterceptor } from './error-dialog.interceptor';
import { finishWritesInterceptor } from './finish-writes.interceptor';
import { firstAnswerInterceptor } from './first-answer.interceptor';
import { forbiddenInterceptor } from './forbidden.interceptor';
import {
  acceptLanguageInterceptor,
  appEntryPointInterceptor,
  deviceIdInterceptor,
  otpSignatureInterceptor,
} from './header.interceptors';
import { mendListsInterceptor } from './mend-lists.interceptor';
import { refusedFileInterceptor } from './refused-file.interceptor';
import { authRetryInterceptor, retryInterceptor } from './retry.interceptors';

/**
 * A request passes these from the top, its answer from the bottom. A repeat runs only those below the one that repeats.
 */
export const HTTP_INTERCEPTOR_CHAIN: HttpInterceptorFn[] = [
  searchInterceptor,
  authInterceptor,
  otpSignatureInterceptor,
  acceptLanguageInterceptor,
  retryInterceptor,
  errorDialogInterceptor,
  forbiddenInterceptor,
  deviceIdInterceptor,
  appEntryPointInterceptor,
  authRetryInterceptor,
  finishWritesInterceptor,
  firstAnswerInterceptor,
  mendListsInterceptor,
  refusedFileInterceptor,
  earlyAnswerInterceptor,
  bypassCacheInterceptor,
];
