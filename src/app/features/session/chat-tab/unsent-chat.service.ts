import { Service } from '@angular/core';
import { injectPersonalMap } from '@core/authentication/personal-map';
import type { TaggedPerson } from '@shared/tagging/mentions';

interface UnsentChat {
  /** Messages that did not reach the server, in the order in which they were sent. */
  refused: string[];
  typed: string;
  /** Those picked for a mention. */
  people: TaggedPerson[];
}

const NOTHING: UnsentChat = { refused: [], typed: '', people: [] };

/** What the field of each session's chat holds. It is there again when its writer comes back to the session. */
@Service()
export class UnsentChatService {
  private readonly chats = injectPersonalMap<number, UnsentChat>('session chats');

  textOf(sessionId: number): string {
    const { refused, typed } = this.find(sessionId);
    return [...refused, typed].filter(Boolean).join('\n');
  }

  peopleOf(sessionId: number): readonly TaggedPerson[] {
    return this.find(sessionId).people;
  }

  keepText(sessionId: number, text: string): void {
    if (text !== this.textOf(sessionId)) this.keep(sessionId, { refused: [], typed: text });
  }

  keepPeople(sessionId: number, people: readonly TaggedPerson[]): void {
    this.keep(sessionId, { people: [...new Set([...this.peopleOf(sessionId), ...people])] });
  }

  /** Goes before what has been typed since. */
  giveBack(sessionId: number, message: string): void {
    this.keep(sessionId, { refused: [...this.find(sessionId).refused, message] });
  }

  private find(sessionId: number): UnsentChat {
    return this.chats.get(sessionId) ?? NOTHING;
  }

  private keep(sessionId: number, change: Partial<UnsentChat>): void {
    this.chats.set(sessionId, { ...this.find(sessionId), ...change });
  }
}
