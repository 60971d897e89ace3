import { inject, Service } from '@angular/core';
import {
  RealtimeEventTypeEnum,
  type PrivateMessage,
  type RealtimeEventType,
  type RealtimeMessage,
  type TopicMessage,
} from '@core/api/models/realtime.model';
import type { RealtimeChannel, RealtimeClient } from 'ably';
import { defer, filter, map, mergeMap, Subject, type Observable } from 'rxjs';
import { MissedMessagesService } from '../loading/missed-messages.service';
import { AblyApiService } from './ably-api.service';
import { AblyFactoryService } from './ably-factory.service';
import { parseMessage } from './parse-message';

/**
 * The realtime connection for the whole app. Only the chats of sessions have their own. One stream carries the new
 * messages of all joined channels, and doesn't replay earlier messages.
 */
@Service()
export class AblyMessagingService {
  private readonly api = inject(AblyApiService);
  private readonly clientFactory = inject(AblyFactoryService);
  private readonly missedMessages = inject(MissedMessagesService);
  private readonly messages = new Subject<RealtimeMessage>();
  private readonly channels = new Map<string, RealtimeChannel>();
  private client?: RealtimeClient;
  private privateChannel?: string;

  /**
   * Emits messages without parsing their data, for subscribers that only need to know that something changed. `names`
   * are topics or, if `exact` is set, full message names.
   */
  getMessageStream(names?: readonly string[], exact = false): Observable<RealtimeMessage> {
    const eventNames = exact ? names : names?.flatMap(eventNamesOf);
    return this.messages.pipe(filter(({ name }) => eventNames?.includes(name) ?? true));
  }

  /** Emits changes to records of the given topics, such as "feedpost". Malformed messages are skipped. */
  getTopicStream<Data>(...topics: string[]): Observable<TopicMessage<Data>> {
    return this.getMessageStream(topics).pipe(
      mergeMap((message) => {
        const data = parseMessage(message) as Data | undefined;
        const [topic, action] = message.name.split('.') as [string, RealtimeEventType];
        return data ? [{ name: message.name, topic, action, data }] : [];
      }),
    );
  }

  /**
   * Emits the data of messages with exactly these names, such as "notification_created", but only while a user's
   * private channel is joined. Doesn't complete when the user logs out. Malformed messages are skipped.
   */
  getPrivateEventStream<Data>(...names: string[]): Observable<Data> {
    return this.getPrivateMessageStream<Data>(...names).pipe(map(({ data }) => data));
  }

  /** Like `getPrivateEventStream`, with the message's id, to distinguish two messages with the same data. */
  getPrivateMessageStream<Data>(...names: string[]): Observable<PrivateMessage<Data>> {
    return this.getMessageStream(names, true).pipe(
      filter(() => this.privateChannel !== undefined),
      mergeMap((message) => {
        const data = parseMessage(message) as Data | undefined;
        return data ? [{ id: message.id, data }] : [];
      }),
    );
  }

  /** Replaces any earlier connection, and emits when the new connection has been made. Doesn't join any channel. */
  initialise(appName: string, clientId?: string): Observable<void> {
    return defer(() => {
      this.disconnect();
      return this.clientFactory.connect(this.api.getAblyToken(appName).pipe(map(({ token }) => token)), clientId);
    }).pipe(
      map((client) => {
        this.client = client;
      }),
    );
  }

  connectToPublicChannel(name: string): void {
    this.connectToChannel(name);
  }

  connectToPrivateChannel(name: string): void {
    this.connectToChannel(name);
    this.privateChannel = name;
  }

  disconnectFromPrivateChannel(): void {
    if (this.privateChannel) this.disconnectFromChannel(this.privateChannel);
    this.forgetPrivateChannel();
  }

  disconnect(): void {
    // Only unsubscribes from the channels, because closing the connection detaches them.
    for (const channel of this.channels.values()) channel.unsubscribe();
    this.channels.clear();
    this.forgetPrivateChannel();
    this.client?.close();
    this.client = undefined;
  }

  private forgetPrivateChannel(): void {
    this.privateChannel = undefined;
    this.missedMessages.isListening$.next(false);
  }

  private connectToChannel(name: string): void {
    if (!this.client) {
      console.error('Ably Client has not been initialised.');
      return;
    }
    if (this.channels.has(name)) return;
    const channel = this.client.channels.get(name);
    this.channels.set(name, channel);
    // `resumed` is false when the channel is joined for the first time, or again after a gap. Messages may then be
    // missing.
    let isFirstJoin = true;
    channel.on(['attached', 'update'], ({ resumed }) => {
      if (!resumed) this.missedMessages.reportGap({ isFirstJoin });
      isFirstJoin = false;
      const areAllJoined = [...this.channels.values()].every(({ state }) => state === 'attached');
      if (this.privateChannel && areAllJoined) this.missedMessages.isListening$.next(true);
    });
    channel
      .subscribe(({ id, name = '', data }) => this.messages.next({ id, name, data: data as string }))
      .catch(console.warn);
  }

  private disconnectFromChannel(name: string): void {
    this.channels.get(name)?.unsubscribe();
    this.channels.delete(name);
    this.client?.channels.release(name);
  }
}

function eventNamesOf(topic: string): string[] {
  return Object.values(RealtimeEventTypeEnum).map((action) => `${topic}.${action}`);
}
