import { inject, Service } from '@angular/core';
import type { RealtimeMessage } from '@core/api/models/realtime.model';
import { MissedMessagesService } from '@core/data/loading/missed-messages.service';
import { AblyFactoryService } from '@core/data/realtime/ably-factory.service';
import type { RealtimeChannel, RealtimeClient } from 'ably';
import { BehaviorSubject, defer, finalize, first, Observable, of, raceWith, Subject, switchMap, tap } from 'rxjs';
import type { SessionChatLogin } from './session-chat.model';

/** The realtime connection of a session's chat, which is separate from the app's own connection. */
@Service()
export class AgendaChatService {
  private readonly factory = inject(AblyFactoryService);
  private readonly missedMessages = inject(MissedMessagesService);
  private readonly messages = new Subject<RealtimeMessage>();
  private channel?: RealtimeChannel;
  /**
   * One object per change that is being sent or published. The connection stays open until all changes are published,
   * even if the user leaves the page.
   */
  private readonly pendingAnnouncements = new BehaviorSubject<readonly object[]>([]);

  /**
   * Emits when the channel has been joined. Unsubscribing closes the connection. `renewal$` must emit a new token. It
   * is subscribed to each time the previous token has expired.
   */
  connect({ token, channel }: SessionChatLogin, renewal$: Observable<string>): Observable<void> {
    return defer(() => {
      // Makes `connect` fail if the token can't be renewed before the client has connected. The client itself would
      // retry forever.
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

  /** Emits all new messages, including the ones that this client publishes. */
  getMessageStream(): Observable<RealtimeMessage> {
    return this.messages.asObservable();
  }

  /** Sends a change to the server, then publishes it on the channel, even if the user has left the page by then. */
  announce<Result>(change$: Observable<Result>, name: string, data: object): Observable<Result> {
    return defer(() => {
      const { channel } = this;
      const publish = async () => {
        // After minutes without a connection, the client rejects messages until it has rejoined the channel.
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
    const announcement = {};
    this.pendingAnnouncements.next([...this.pendingAnnouncements.value, announcement]);
    return () =>
      this.pendingAnnouncements.next(this.pendingAnnouncements.value.filter((other) => other !== announcement));
  }

  private join(client: RealtimeClient, channelName: string): Observable<void> {
    return new Observable((subscriber) => {
      const channel = client.channels.get(channelName);
      this.channel = channel;
      channel
        .subscribe(({ id, name = '', data }) => this.messages.next({ id, name, data: data as string }))
        .then(
          () => {
            // Reports missed messages only from now on. Earlier ones are in the history, which is fetched later.
            channel.on(['attached', 'update'], ({ resumed }) => {
              if (!resumed) this.missedMessages.reportGap();
            });
            subscriber.next();
          },
          (error: unknown) => subscriber.error(error),
        );
      return () => {
        this.channel = undefined;
        channel.unsubscribe();
        this.pendingAnnouncements
          .pipe(first((pendingAnnouncements) => pendingAnnouncements.length === 0))
          .subscribe(() => client.close());
      };
    });
  }
}
