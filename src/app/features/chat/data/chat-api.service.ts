import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { ChatMessage, ChatRecord } from './chat.model';

const WITH_PEERS = { expand: 'peers' };

@Service()
export class ChatApiService {
  private readonly api = inject(ApiClient);

  getChats(app: string) {
    return this.api.get<ChatRecord[]>(app, apiPath`/chats/`, WITH_PEERS);
  }

  getChat(app: string, chatId: number) {
    return this.api.get<ChatRecord>(app, apiPath`/chats/${chatId}/`, WITH_PEERS);
  }

  getMessages(app: string, chatId: number) {
    return this.api.get<ChatMessage[]>(app, apiPath`/chats/${chatId}/messages/`);
  }

  createChat(app: string, personId: number, myPersonId: number) {
    return this.api.post<ChatRecord>(app, apiPath`/chats/`, { app, peers: [personId, myPersonId] }, WITH_PEERS);
  }

  sendMessage(app: string, chatId: number, text: string) {
    return this.api.post<ChatMessage>(app, apiPath`/chats/${chatId}/messages/`, { app, chat: chatId, text });
  }

  markRead(app: string, chatId: number) {
    return this.api.post(app, apiPath`/chats/${chatId}/mark-read/`, null);
  }
}
