import { Component, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { SafeUrlPipe } from '@core/content/html/safe-url.pipe';
import { TickerService } from '@core/util/time/ticker.service';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { TranslatePipe } from '@ngx-translate/core';
import { distinctUntilChanged, filter, map, switchMap, take, tap } from 'rxjs';
import { AgendaSessionFacadeService } from '../data/agenda-session-facade.service';
import { AgendaSessionActions } from '../data/agenda-session.actions';

const LEAVE_CONFIRMATION = {
  title: 'AGENDA_SESSION_EMBEDDED_VIDEO_CALL_CONFIRM_TITLE',
  message: 'AGENDA_SESSION_EMBEDDED_VIDEO_CALL_CONFIRM_MESSAGE',
};

/**
 * Joins the call when the session starts, even if the session was rescheduled. After the session's end, the call stays
 * open.
 */
@Component({
  selector: 'pv-agenda-session-embedded-video-call',
  imports: [SafeUrlPipe, TranslatePipe],
  template: `
    @if (url(); as url) {
      <iframe
        allow="microphone;camera;display-capture;fullscreen"
        [title]="'AGENDA_SESSION_EMBEDDED_VIDEO_CALL_FRAME_TITLE' | translate"
        [src]="url | safeUrl"
      ></iframe>
    } @else if (url() === null ? 'TOAST_WARN_MESSAGE_DEFAULT' : message(); as message) {
      <div class="message">
        <span class="material-icons" aria-hidden="true">video_call</span>
        <p>{{ message | translate }}</p>
      </div>
    }
  `,
  styles: `
    @use '../../session-layout/ui/player-area';

    :host,
    .message {
      display: grid;
    }

    .message {
      @include player-area.message;
    }

    iframe {
      inline-size: 100%;
      block-size: 100%;
      border: 0;
    }
  `,
})
export class AgendaSessionEmbeddedVideoCallComponent {
  private readonly facade = inject(AgendaSessionFacadeService);

  readonly session = input.required<SessionRecord>();

  protected readonly url = toSignal(this.facade.getSessionEmbeddedVideoCallUrl());
  protected readonly message = signal<string | null>(null);

  constructor() {
    const ticker = inject(TickerService);
    toObservable(this.session)
      .pipe(
        distinctUntilChanged((before, now) => before.start === now.start && before.end === now.end),
        tap(() => this.message.set('AGENDA_SESSION_EMBEDDED_VIDEO_CALL_NOT_STARTED')),
        switchMap(({ start, end }) => ticker.whenDue(Date.parse(start)).pipe(map((now) => now > Date.parse(end)))),
        tap((hasEnded) => this.message.set(hasEnded ? 'AGENDA_SESSION_EMBEDDED_VIDEO_CALL_ENDED' : null)),
        // Joins the call only once, and never closes it, even if the session is rescheduled.
        filter((hasEnded) => !hasEnded),
        take(1),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.facade.dispatch(AgendaSessionActions.joinEmbeddedMeeting());
        this.facade.dispatch(AgendaSessionActions.addConfirmDialog({ config: LEAVE_CONFIRMATION }));
      });
  }
}
