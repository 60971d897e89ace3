import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { CursorPage } from '@core/api/http/api.model';
import type { SessionRecord } from '@features/agenda/data/session.model';
import type { OutgoingChatMessage, SessionChatLogin, SessionChatMessage } from './session-chat.model';

type Session = Pick<SessionRecord, 'id' | 'agenda'>;

@Service()
export class AgendaChatApiService {
  private readonly api = inject(ApiClient);
  private readonly http = inject(HttpClient);

  getChatLogin(appName: string, { agenda, id }: Session) {
    return this.api.postQuery<SessionChatLogin>(appName, apiPath`/modules/${agenda}/agenda/sessions/${id}/chat-login/`);
  }

  /** Returns the newest messages, or the page at `cursor`. */
  getCursorPagination(appName: string, { agenda, id }: Session, cursor?: string | null) {
    const path = apiPath`/modules/${agenda}/agenda/sessions/${id}/chat-messages/cursor/`;
    return this.api.get<CursorPage<SessionChatMessage>>(appName, path, { cursor });
  }

  /** Fetches a page by the URL in another page's `next` or `previous`. */
  getPage(url: string) {
    return this.http.get<CursorPage<SessionChatMessage>>(url);
  }

  /** Sends a message, which the server stores and publishes on the channel. */
  archiveMessage(appName: string, { agenda, id }: Session, { uuid, message, time, highlighted }: OutgoingChatMessage) {
    const record: OutgoingChatMessage = { uuid, message, time, highlighted };
    const path = apiPath`/modules/${agenda}/agenda/sessions/${id}/chat-messages/`;
    return this.api.post<SessionChatMessage | null>(appName, path, record);
  }

  archiveDeleteMessage(appName: string, { agenda, id }: Session, uuid: string) {
    return this.api.delete(appName, apiPath`/modules/${agenda}/agenda/sessions/${id}/chat-messages/${uuid}/`);
  }
}
