import { inject, Service } from '@angular/core';
import { AblyFactoryService } from '@core/realtime/ably-factory.service';
import { MissedMessagesService } from '@core/realtime/missed-messages.service';
import type { RealtimeMessage } from '@core/realtime/realtime.model';
import type { RealtimeChannel, RealtimeClient } from 'ably';
import { defer, Observable, of, raceWith, Subject, switchMap, tap } from 'rxjs';
import type { SessionChatLogin } from './session-chat.model';

export interface ChannelMessage extends RealtimeMessage {
  id: string;
}

/** A session's own realtime connection, apart from the app's. */
@Service()
export class AgendaChatService {
  private readonly factory = inject(AblyFactoryService);
  private readonly missed = inject(MissedMessagesService);
  private readonly messages = new Subject<ChannelMessage>();
  private channel?: RealtimeChannel;

  /**
   * Emits once the channel is joined, and keeps the client open for as long as it is followed.
   * `renewal$` is asked whenever the token has run out.
   */
  connect({ token, channel }: SessionChatLogin, renewal$: Observable<string>): Observable<void> {
    return defer(() => {
      // The client itself would try a refused renewal again for ever; until it has connected, one refusal is the end.
      const refused$ = new Subject<never>();
      const fresh = [token];
      const token$ = defer(() =>
        fresh.length > 0 ? of(...fresh.splice(0)) : renewal$.pipe(tap({ error: (error) => refused$.error(error) })),
      );
      return this.factory.connect(token$).pipe(raceWith(refused$));
    }).pipe(switchMap((client) => this.join(client, channel)));
  }

  /** Whatever arrives from now on, the client's own publications included. */
  getMessageStream(): Observable<ChannelMessage> {
    return this.messages.asObservable();
  }

  publishMessage(name: string, data: object): void {
    this.channel?.publish(name, JSON.stringify(data)).catch(console.warn);
  }

  private join(client: RealtimeClient, channelName: string): Observable<void> {
    return new Observable((subscriber) => {
      const channel = client.channels.get(channelName);
      this.channel = channel;
      channel
        .subscribe(({ id, name = '', data }) => this.messages.next({ id, name, data: data as string }))
        .then(
          () => {
            // The history is fetched once the channel is joined, so only a later gap counts.
            channel.on(['attached', 'update'], ({ resumed }) => {
              if (!resumed) this.missed.notice();
            });
            subscriber.next();
          },
          (error: unknown) => subscriber.error(error),
        );
      return () => {
        this.channel = undefined;
        channel.unsubscribe();
        client.close();
      };
    });
  }
}
