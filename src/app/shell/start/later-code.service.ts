import { DOCUMENT, inject, Service, signal } from '@angular/core';
import { BREAKPOINTS, BreakpointService } from '@core/breakpoints/breakpoint.service';
import { defer, filter, fromEvent, merge, retry, shareReplay, switchMap, take, tap, timer } from 'rxjs';

const FIRST_DELAY_MS = 2000;
const LONGEST_DELAY_MS = 60_000;
/** A download that hangs is begun anew. */
const LONGEST_DOWNLOAD_MS = 30_000;

/**
 * On hall wifi the code may fail to arrive, and no page would ask for it again. Some browsers remember a script that has
 * failed until the document is replaced, so it is imported only once its files, which the host page names, are there.
 */
async function loadCode(document: Document) {
  const names = document.querySelectorAll<HTMLMetaElement>('meta[name=later-script]');
  const files = Array.from(names, async ({ content }) => {
    const answer = await fetch(content, { signal: AbortSignal.timeout(LONGEST_DOWNLOAD_MS) });
    if (!answer.ok) throw new Error(`${content}: ${answer.status}`);
    // The connection may still be lost halfway.
    await answer.arrayBuffer();
  });
  await Promise.all(files);
  return import('./later-effects');
}

/** The code that the first page can do without: the side menus, and what goes on behind every page. */
@Service()
export class LaterCodeService {
  private readonly document = inject(DOCUMENT);
  private readonly arrived = signal(false);

  readonly hasArrived = this.arrived.asReadonly();
  readonly taps$ = fromEvent(this.document, 'click', { capture: true });

  /** Fetched when it is first asked for, and until it arrives. */
  readonly code$ = defer(() => loadCode(this.document)).pipe(
    retry({ delay: (error, tries) => this.untilAnotherTry(error, tries) }),
    tap(() => this.arrived.set(true)),
    shareReplay(1),
  );

  constructor() {
    // There the left menu stands beside the page, and belongs to it.
    const isWide$ = inject(BreakpointService).matches(`(min-width: ${BREAKPOINTS.ExtraLarge}px)`);
    isWide$
      .pipe(
        filter(Boolean),
        take(1),
        switchMap(() => this.code$),
      )
      .subscribe();
  }

  private untilAnotherTry(error: unknown, tries: number) {
    console.warn(error);
    const pause = Math.min(FIRST_DELAY_MS * 2 ** (tries - 1), LONGEST_DELAY_MS);
    return merge(timer(pause), this.taps$, fromEvent(window, 'online'));
  }
}
