import { createEnvironmentInjector, DOCUMENT, EnvironmentInjector, inject } from '@angular/core';
import { FirstPageService } from '@core/loading/first-page.service';
import { Actions, provideEffects } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { concatMap, defer, fromEvent, map, merge, ReplaySubject, retry, Subject, switchMap, take, timer } from 'rxjs';

const FIRST_DELAY_MS = 2000;
const LONGEST_DELAY_MS = 60_000;

/**
 * On hall wifi the code may fail to arrive, and no page would ask for it again. Some browsers remember a script that has
 * failed until the document is replaced, so it is imported only once its files, which the host page names, are there.
 */
async function loadCode(document: Document) {
  for (const { content } of document.querySelectorAll<HTMLMetaElement>('meta[name=later-script]')) {
    const answer = await fetch(content);
    if (!answer.ok) throw new Error(`${content}: ${answer.status}`);
    // The connection may still be lost halfway.
    await answer.arrayBuffer();
  }
  return import('./later-effects');
}

/**
 * Fetches and starts them once the first page is drawn, or with a tap before. They then hear all that has happened since
 * the start, in order, as if they had been there.
 */
export function startLaterEffects(): void {
  const document = inject(DOCUMENT);
  const parent = inject(EnvironmentInjector);
  const taps$ = fromEvent(document, 'click', { capture: true });
  const started = new ReplaySubject<void>(1);
  const heard = new Subject<Action>();
  inject<Actions>(Actions)
    .pipe(
      concatMap((action) =>
        started.pipe(
          take(1),
          map(() => action),
        ),
      ),
    )
    .subscribe(heard);

  const untilAnotherTry = (error: unknown, tries: number) => {
    console.warn(error);
    const pause = Math.min(FIRST_DELAY_MS * 2 ** (tries - 1), LONGEST_DELAY_MS);
    return merge(timer(pause), taps$, fromEvent(window, 'online'));
  };

  merge(inject(FirstPageService).settled$, taps$)
    .pipe(
      take(1),
      switchMap(() => defer(() => loadCode(document)).pipe(retry({ delay: untilAnotherTry }))),
    )
    .subscribe(({ LATER_EFFECTS }) => {
      const actions = { provide: Actions, useValue: new Actions(heard) };
      createEnvironmentInjector([actions, provideEffects(...LATER_EFFECTS)], parent);
      started.next();
    });
}
