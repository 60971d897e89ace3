import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { fromEvent, map, merge, tap } from 'rxjs';

/** Follows the connection from the first toolbar on, and announces each change once. */
@Service()
export class NetworkStatusService {
  private readonly toasts = inject(ToastService);

  readonly isOffline = toSignal(
    merge(fromEvent(window, 'online'), fromEvent(window, 'offline')).pipe(
      map(({ type }) => type === 'offline'),
      tap((isOffline) => {
        if (isOffline) this.toasts.error('PWA_OFFLINE_TOAST');
        else this.toasts.success('PWA_ONLINE_TOAST');
      }),
    ),
    { initialValue: !navigator.onLine },
  );
}
