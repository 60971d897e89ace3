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
 * What has been answered on this device, such as a call, so that no other tab goes on asking. A question's name holds
 * whose it is, as the next person at the device may be asked the same.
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
   * Emits once the question has been answered, be it here or in another tab. If the same may be asked again later, say
   * since when it has been: what was answered before that was another question.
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
