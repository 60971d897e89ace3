import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import { ToastService } from '@core/notifications/toast.service';
import { MODULE_ROUTE_PATHS, ROUTE_PATHS } from '@core/routing/route-paths';
import { StreamStatusEnum, type LiveStream } from './live-stream.model';

@Service()
export class LiveStreamAblyService {
  private readonly location = inject(Location);
  private readonly toast = inject(ToastService);

  /** Tells the user when the stream that they are waiting for goes live. */
  realTimeUpdate(eventName: string, stream: LiveStream, previous: LiveStream | null | undefined): void {
    const goesLive = previous?.status === StreamStatusEnum.Idle && stream.status === StreamStatusEnum.Active;
    if (eventName === 'livestream.update' && goesLive && this.shouldRespondToAblyEvents(stream)) {
      this.toast.notify('LIVE_STREAM_ACTIVE_TOAST_MESSAGE');
    }
  }

  /** Whether the user is on a page that shows the stream. */
  private shouldRespondToAblyEvents({ id, agenda_session }: LiveStream): boolean {
    const [path = ''] = this.location.path().split('?');
    return (
      path.endsWith(`/${ROUTE_PATHS.liveStream}/${id}`) ||
      (!!agenda_session && path.endsWith(`/${MODULE_ROUTE_PATHS.agenda}/${ROUTE_PATHS.session}/${agenda_session.id}`))
    );
  }
}
