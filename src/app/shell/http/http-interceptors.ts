import type { HttpInterceptorFn } from '@angular/common/http';
import { hedgingInterceptor } from '@core/api/http/hedging.interceptor';
import { authRetryInterceptor, retryInterceptor } from '@core/api/http/retry.interceptors';
import { searchInterceptor } from '@shell/http/search.interceptor';
import { authInterceptor } from './auth.interceptor';
import { blobErrorInterceptor } from './blob-error.interceptor';
import { bypassCacheInterceptor } from './bypass-cache.interceptor';
import { errorDialogInterceptor } from './error-dialog.interceptor';
import { finishWritesInterceptor } from './finish-writes.interceptor';
import { forbiddenInterceptor } from './forbidden.interceptor';
import {
  acceptLanguageInterceptor,
  appEntryPointInterceptor,
  deviceIdInterceptor,
  otpSignatureInterceptor,
} from './header.interceptors';
import { normaliseListsInterceptor } from './normalise-lists.interceptor';
import { prefetchInterceptor } from './prefetch.interceptor';

/**
 * Requests pass the interceptors from top to bottom, and responses from bottom to top. A retried request passes only
 * the interceptors below the one that retries it.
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
  hedgingInterceptor,
  normaliseListsInterceptor,
  blobErrorInterceptor,
  prefetchInterceptor,
  bypassCacheInterceptor,
];
