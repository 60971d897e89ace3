import { inject, Service } from '@angular/core';
import type { RealtimeMessage } from '@core/api/models/realtime.model';
import { MissedMessagesService } from '@core/data/loading/missed-messages.service';
import { AblyFactoryService } from '@core/data/realtime/ably-factory.service';
import type { RealtimeChannel, RealtimeClient } from 'ably';
import { BehaviorSubject, defer, finalize, first, Observable, of, raceWith, Subject, switchMap, tap } from 'rxjs';
import type { SessionChatLogin } from './session-chat.model';

/** A session's own realtime connection, apart from the app's. */
@Service()
export class AgendaChatService {
  private readonly factory = inject(AblyFactoryService);
  private readonly missed = inject(MissedMessagesService);
  private readonly messages = new Subject<RealtimeMessage>();
  private channel?: RealtimeChannel;
  /** One object for each pending announcement. After the page is closed, the connection stays open for them. */
  private readonly holds = new BehaviorSubject<readonly object[]>([]);

  /**
   * Emits once the channel is joined. The connection lasts until the subscriber leaves. `renewal$` is asked for a new
   * token whenever the last one has run out.
   */
  connect({ token, channel }: SessionChatLogin, renewal$: Observable<string>): Observable<void> {
    return defer(() => {
      // If the token can't be renewed before the client has connected, fails. The client itself would retry forever.
      const renewalFailed$ = new Subject<never>();
      const unusedTokens = [token];
      const token$ = defer(() =>
        unusedTokens.length > 0
          ? of(...unusedTokens.splice(0))
          : renewal$.pipe(tap({ error: (error) => renewalFailed$.error(error) })),
      );
      return this.factory.connect(token$).pipe(raceWith(renewalFailed$));
    }).pipe(switchMap((client) => this.join(client, channel)));
  }

  /** All messages that arrive from now on, also those that this client publishes itself. */
  getMessageStream(): Observable<RealtimeMessage> {
    return this.messages.asObservable();
  }

  /** Makes a change on the server, and then tells the channel of it, even if its user has left the page by then. */
  announce<Result>(change$: Observable<Result>, name: string, data: object): Observable<Result> {
    return defer(() => {
      const { channel } = this;
      const publish = async () => {
        // After minutes without a connection, the client refuses what is published until it has joined again.
        await channel?.whenState('attached');
        await channel?.publish(name, JSON.stringify(data));
      };
      return change$.pipe(
        tap(() => void publish().catch(console.warn).finally(this.holdOpen())),
        finalize(this.holdOpen()),
      );
    });
  }

  private holdOpen(): () => void {
    const hold = {};
    this.holds.next([...this.holds.value, hold]);
    return () => this.holds.next(this.holds.value.filter((other) => other !== hold));
  }

  private join(client: RealtimeClient, channelName: string): Observable<void> {
    return new Observable((subscriber) => {
      const channel = client.channels.get(channelName);
      this.channel = channel;
      channel
        .subscribe(({ id, name = '', data }) => this.messages.next({ id, name, data: data as string }))
        .then(
          () => {
            // The history is fetched once the channel is joined, so messages can only be missed after that.
            channel.on(['attached', 'update'], ({ resumed }) => {
              if (!resumed) this.missed.reportGap();
            });
            subscriber.next();
          },
          (error: unknown) => subscriber.error(error),
        );
      return () => {
        this.channel = undefined;
        channel.unsubscribe();
        this.holds.pipe(first((holds) => holds.length === 0)).subscribe(() => client.close());
      };
    });
  }
}
