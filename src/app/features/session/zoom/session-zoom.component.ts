import { Component, inject, input, viewChild, type ElementRef } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { SafeUrlPipe } from '@core/content/html/safe-url.pipe';
import { environment } from '@environments/environment';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, fromEvent, interval, map, merge, share, Subject, switchMap, take, takeUntil, tap } from 'rxjs';
import { AgendaSessionFacadeService } from '../data/agenda-session-facade.service';
import { AgendaSessionActions } from '../data/agenda-session.actions';
import { AgendaSessionZoomActions } from './session-zoom.actions';
import { ZoomResponseActionEnum, type ZoomConfig } from './zoom.model';

const LEAVE_CONFIRMATION = { title: 'ZOOM_CONFIRM_LEAVE_SESSION_TITLE', message: 'ZOOM_CONFIRM_LEAVE_SESSION_MESSAGE' };
const OFFER_INTERVAL_MS = 1000;
const MAX_OFFERS = 4;

/**
 * Shows the page of a Zoom meeting in an iframe, and sends it the configuration. The page must be at the root of its
 * origin.
 */
@Component({
  selector: 'pv-session-zoom',
  imports: [SafeUrlPipe, TranslatePipe],
  template: `
    <iframe
      #frame
      allow="microphone;camera;display-capture"
      allowfullscreen
      [title]="'ZOOM_FRAME_TITLE' | translate"
      [src]="embedUrl | safeUrl"
      (load)="loaded$.next()"
    ></iframe>
  `,
  styles: ':host { display: grid; } iframe { inline-size: 100%; block-size: 100%; border: 0; }',
})
export class SessionZoomComponent {
  private readonly facade = inject(AgendaSessionFacadeService);
  private readonly frame = viewChild<ElementRef<HTMLIFrameElement>>('frame');

  readonly config = input.required<ZoomConfig>();

  protected readonly embedUrl = environment.ZOOM_EMBED_URL;
  protected readonly loaded$ = new Subject<void>();

  private readonly config$ = toObservable(this.config);
  private readonly replies$ = fromEvent<MessageEvent<{ zoomResponseAction?: number } | null>>(window, 'message').pipe(
    filter(({ origin, source }) => origin === this.embedUrl.replace(/\/$/, '') && source === this.frameWindow()),
    map(({ data }) => data?.zoomResponseAction),
    share(),
  );

  constructor() {
    this.facade.dispatch(AgendaSessionActions.addConfirmDialog({ config: LEAVE_CONFIRMATION }));

    // The page starts listening some time after it has loaded, and doesn't report when. So the configuration is sent
    // repeatedly until the page replies, four times at most.
    const offers$ = this.loaded$.pipe(
      switchMap(() =>
        interval(OFFER_INTERVAL_MS).pipe(take(MAX_OFFERS), takeUntil(this.reply(ZoomResponseActionEnum.Received))),
      ),
    );
    const renewals$ = this.reply(ZoomResponseActionEnum.RefreshSignature).pipe(
      map(() => this.config().pv_token),
      tap(() => this.facade.dispatch(AgendaSessionZoomActions.getSignature())),
      switchMap((expiredToken) =>
        this.config$.pipe(
          filter(({ pv_token }) => pv_token !== expiredToken),
          take(1),
        ),
      ),
    );
    merge(offers$, renewals$)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.frameWindow()?.postMessage(this.config(), this.embedUrl));
  }

  private reply(action: number) {
    return this.replies$.pipe(filter((reply) => reply === action));
  }

  private frameWindow() {
    return this.frame()?.nativeElement.contentWindow;
  }
}
