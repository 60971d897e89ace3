import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import type { TopicMessage } from '@core/api/models/realtime.model';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { MODULE_ROUTE_PATHS, ROUTE_PATHS } from '@core/routing/route-paths';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { filterNotNull } from '@core/util/streams/filter-not-null';
import { filter, of, tap, type Observable } from 'rxjs';
import { goesLive } from './live-stream-rules';
import type { LiveStream } from './live-stream.model';

type Stream = LiveStream | null | undefined;

@Service()
export class LiveStreamAblyService {
  private readonly location = inject(Location);
  private readonly toast = inject(ToastService);

  /**
   * Emits the stream from the last message, or else from `fetchedStream$`. Emits nothing if the stream is unchanged, or
   * if `currentStream` has changed while `fetchedStream$` was loading, because that change is newer than the response.
   */
  getChanges(
    messages: readonly (TopicMessage<LiveStream> | undefined)[],
    fetchedStream$: Observable<Stream>,
    currentStream: () => Stream,
  ): Observable<LiveStream> {
    const { name = 'livestream.update', data } = messages.at(-1) ?? {};
    const before = currentStream();
    return (data ? of(data) : fetchedStream$).pipe(
      filterNotNull(),
      filter((stream) => currentStream() === before && !isDeepEqual(stream, before)),
      tap((stream) => this.realTimeUpdate(name, stream, currentStream())),
    );
  }

  /** Shows a toast when the stream on the current page goes live. */
  private realTimeUpdate(eventName: string, stream: LiveStream, previous: Stream): void {
    if (eventName === 'livestream.update' && goesLive(previous, stream) && this.shouldRespondToAblyEvents(stream)) {
      this.toast.notify('LIVE_STREAM_ACTIVE_TOAST_MESSAGE');
    }
  }

  /** Whether the current page shows the stream. */
  private shouldRespondToAblyEvents({ id, agenda_session }: LiveStream): boolean {
    const [path = ''] = this.location.path().split('?');
    return (
      path.endsWith(`/${ROUTE_PATHS.liveStream}/${id}`) ||
      (!!agenda_session && path.endsWith(`/${MODULE_ROUTE_PATHS.agenda}/${ROUTE_PATHS.session}/${agenda_session.id}`))
    );
  }
}
