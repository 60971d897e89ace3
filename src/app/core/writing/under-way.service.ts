import { Service, signal } from '@angular/core';
import type { ActionCreator } from '@ngrx/store';
import { defer, finalize, type Observable } from 'rxjs';

/**
 * What users have asked for and the server has yet to answer, by the action that asked. It may take as long as it needs,
 * so the button says so: `[pvBusy]="underWay.has(actions.emailNotes)"`.
 */
@Service()
export class UnderWay {
  private readonly deeds = signal<readonly object[]>([]);

  /** Where several records have such a button, their actions' properties tell them apart. */
  has<Trigger extends ActionCreator>({ type }: Trigger, record: Partial<ReturnType<Trigger>> = {}): boolean {
    const asked = Object.entries({ type, ...record });
    return this.deeds().some((deed) => asked.every(([name, value]) => Reflect.get(deed, name) === value));
  }

  follow<Answer>(deed: object, answer$: Observable<Answer>): Observable<Answer> {
    return defer(() => {
      this.deeds.update((deeds) => [...deeds, deed]);
      return answer$.pipe(finalize(() => this.deeds.update((deeds) => deeds.filter((other) => other !== deed))));
    });
  }
}
