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
   * The stream of the last message or, if there was no message, of `read$`. Emits nothing if it equals `held`, or if that
   * has changed since: what was heard meanwhile is newer than the answer.
   */
  getChanges(
    messages: readonly (TopicMessage<LiveStream> | undefined)[],
    read$: Observable<Stream>,
    held: () => Stream,
  ): Observable<LiveStream> {
    const { name = 'livestream.update', data } = messages.at(-1) ?? {};
    const before = held();
    return (data ? of(data) : read$).pipe(
      filterNotNull(),
      filter((stream) => held() === before && !isDeepEqual(stream, before)),
      tap((stream) => this.realTimeUpdate(name, stream, held())),
    );
  }

  /** Tells the user when the stream that they are waiting for goes live. */
  private realTimeUpdate(eventName: string, stream: LiveStream, previous: Stream): void {
    if (eventName === 'livestream.update' && goesLive(previous, stream) && this.shouldRespondToAblyEvents(stream)) {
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
