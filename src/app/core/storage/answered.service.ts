import { computed, inject, Service } from '@angular/core';
import { filter, type Observable } from 'rxjs';
import { injectAppName } from '../app-core/current-app-name';
import { StorageService } from './storage.service';

const KEPT = 50;

/**
 * What has been answered on this device, such as a call, so that no other tab goes on asking. A question's name holds
 * whose it is, as the next person at the device may be asked the same.
 */
@Service()
export class AnsweredService {
  private readonly appName = injectAppName();
  private readonly storage = inject(StorageService);
  private readonly key = computed(() => `${this.appName()}-answered`);

  note(question: string): void {
    const key = this.key();
    this.storage.setStorageItem(key, [question, ...this.namesIn(this.storage.getFromStorage(key))].slice(0, KEPT));
  }

  /** Emits once the question has been answered, be it here or in another tab. */
  whenAnswered(question: string): Observable<unknown> {
    return this.storage.follow(this.key()).pipe(filter((stored) => this.namesIn(stored).includes(question)));
  }

  private namesIn(stored: unknown): unknown[] {
    return Array.isArray(stored) ? stored : [];
  }
}
