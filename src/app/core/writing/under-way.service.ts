import { Service, signal } from '@angular/core';
import type { ActionCreator } from '@ngrx/store';
import { defer, finalize, type Observable } from 'rxjs';

/** After this, the user may send again what the app does not. */
const PATIENCE_MS = 30_000;

/**
 * The actions that the server has yet to answer. It may take as long as it needs, so their button shows it:
 * `[pvBusy]="underWay.has(actions.emailNotes)"`.
 */
@Service()
export class UnderWay {
  private readonly deeds = signal<readonly object[]>([]);

  /** Where each of several records has such a button, give the properties by which their actions differ. */
  has<Trigger extends ActionCreator>({ type }: Trigger, record: Partial<ReturnType<Trigger>> = {}): boolean {
    const asked = Object.entries({ type, ...record });
    return this.deeds().some((deed) => asked.every(([name, value]) => Reflect.get(deed, name) === value));
  }

  follow<Answer>(deed: object, answer$: Observable<Answer>, mayBeSentAgain = false): Observable<Answer> {
    return defer(() => {
      const release = () => this.deeds.update((deeds) => deeds.filter((other) => other !== deed));
      this.deeds.update((deeds) => [...deeds, deed]);
      if (mayBeSentAgain) setTimeout(release, PATIENCE_MS);
      return answer$.pipe(finalize(release));
    });
  }
}
