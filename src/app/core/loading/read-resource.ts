import { computed, inject, type Signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { defer, map, type Observable } from 'rxjs';
import { ToastService } from '../notifications/toast.service';
import { FailedReads } from './failed-reads.service';
import type { LoadStatus } from './load-status';

interface ResourceRead<Params, Answer> {
  /** Read anew whenever these change, and not at all while they are undefined. */
  params?: () => Params | undefined;
  read: (params: Params) => Observable<Answer>;
  /** No error toast: the user did not ask for it, or can do without. */
  quiet?: boolean;
}

interface ReadResource<Answer> {
  value: Signal<Answer | undefined>;
  status: Signal<LoadStatus>;
}

/** What a component reads by itself. As elsewhere, a failure is told once, and the read repeated until it is answered. */
export function readResource<Answer, Params = null>({
  params = () => null as Params,
  read,
  quiet = false,
}: ResourceRead<Params, Answer>): ReadResource<Answer> {
  const failedReads = inject(FailedReads);
  const toasts = inject(ToastService);
  const resource = rxResource({
    params,
    stream: ({ params: current }) =>
      failedReads.untilAnswered(
        defer(() => read(current)).pipe(map((value) => ({ status: 'loaded' as const, value }))),
        (error) => {
          if (!quiet) toasts.errorUnlessAnnounced(error);
          return { status: 'failed' as const, value: undefined };
        },
      ),
  });
  return {
    value: computed(() => resource.value()?.value),
    status: computed(() => resource.value()?.status ?? 'loading'),
  };
}
