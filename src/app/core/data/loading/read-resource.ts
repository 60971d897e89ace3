import { computed, inject, type Signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { defer, map, type Observable } from 'rxjs';
import type { LoadStatus } from './load-status';

interface ResourceRead<Params, Result> {
  /** Reloads when the parameters change. Sends nothing while they are `undefined`. */
  params?: () => Params | undefined;
  read: (params: Params) => Observable<Result>;
  /** Set if the user isn't waiting for the data, or doesn't need it. */
  suppressErrorToast?: boolean;
}

interface ReadResource<Result> {
  value: Signal<Result | undefined>;
  status: Signal<LoadStatus>;
}

/** Loads data for a component that doesn't use the store. Like `readLatest`, reports a failure once, and retries. */
export function readResource<Result, Params = null>({
  params = () => null as Params,
  read,
  suppressErrorToast = false,
}: ResourceRead<Params, Result>): ReadResource<Result> {
  const readRetry = inject(ReadRetryService);
  const toasts = inject(ToastService);
  const resource = rxResource({
    params,
    stream: ({ params: current }) =>
      readRetry.retryUntilSuccess(
        defer(() => read(current)).pipe(map((value) => ({ status: 'loaded' as const, value }))),
        (error) => {
          if (!suppressErrorToast) toasts.errorUnlessShown(error);
          return { status: 'failed' as const, value: undefined };
        },
      ),
  });
  return {
    value: computed(() => resource.value()?.value),
    status: computed(() => resource.value()?.status ?? 'loading'),
  };
}
