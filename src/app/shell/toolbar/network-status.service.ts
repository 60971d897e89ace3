import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { fromEvent, map, merge, tap } from 'rxjs';

/** Tracks whether the device is online, and shows a toast for each change. The first toolbar creates this service. */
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
