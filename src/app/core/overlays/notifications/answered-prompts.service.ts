import { computed, inject, Service } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { StorageService } from '@core/device/storage/storage.service';
import { filter, type Observable } from 'rxjs';

const MAX_ANSWERS = 50;

interface Answer {
  question: string;
  at: number;
}

/**
 * Remembers which prompts, such as an incoming call, were answered on this device, so that other tabs close them. Pass
 * a name for the prompt as `question`. Include the user in this name, because the next user may get the same prompt.
 */
@Service()
export class AnsweredPromptsService {
  private readonly appName = injectAppName();
  private readonly storage = inject(StorageService);
  private readonly key = computed(() => `${this.appName()}-answered`);

  markAnswered(question: string): void {
    const key = this.key();
    const answer: Answer = { question, at: Date.now() };
    this.storage.setStorageItem(
      key,
      [answer, ...this.answersIn(this.storage.getFromStorage(key))].slice(0, MAX_ANSWERS),
    );
  }

  /**
   * Emits when another tab has answered the prompt, or immediately if the prompt was already answered. If the same
   * prompt may appear again later, pass the time at which it appeared as `since`, to ignore earlier answers.
   */
  whenAnswered(question: string, since = 0): Observable<unknown> {
    return this.storage
      .watch(this.key())
      .pipe(
        filter((stored) => this.answersIn(stored).some((answer) => answer.question === question && answer.at >= since)),
      );
  }

  private answersIn(stored: unknown): Answer[] {
    return Array.isArray(stored) ? (stored as Answer[]) : [];
  }
}
