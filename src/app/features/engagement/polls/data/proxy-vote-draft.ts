import { Injectable, signal } from '@angular/core';
import type { PollAnswer } from './poll.model';

/** Proxy votes that are not sent yet. A host provides it where polls can leave the screen without the user's asking. */
@Injectable()
export class ProxyVoteDraft {
  private readonly current = signal<{ pollId: number; answers: PollAnswer[] } | null>(null);

  /** Null while the proxy view is closed. */
  readonly gathered = this.current.asReadonly();
  /** What is entered in the copy that is being answered. */
  readonly entered = new Map<number, PollAnswer | undefined>();

  set(pollId: number, answers: PollAnswer[]): void {
    this.entered.clear();
    this.current.set({ pollId, answers });
  }

  discard(): void {
    this.current.set(null);
  }
}
