import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-agenda-session-video-controls',
  imports: [TranslatePipe],
  template: `
    <button type="button" [disabled]="!canUsePip()" (click)="enterPipClicked.emit()">
      <span class="material-icons" aria-hidden="true">picture_in_picture_alt</span>
      {{ (collapseLabels() ? 'AGENDA_SESSION_VIDEO_POPOUT' : 'AGENDA_SESSION_VIDEO_POPOUT_PLAYER') | translate }}
    </button>
    <button type="button" [attr.aria-expanded]="!videoHidden()" (click)="toggleVideoClicked.emit()">
      <span class="material-icons" aria-hidden="true">{{ videoHidden() ? 'videocam' : 'videocam_off' }}</span>
      {{ toggleLabel() | translate }}
    </button>
    <button type="button" (click)="leaveSessionClicked.emit()">
      <span class="material-icons pv-mirror" aria-hidden="true">logout</span>
      {{ (collapseLabels() ? 'AGENDA_SESSION_VIDEO_LEAVE' : 'AGENDA_SESSION_LIVESTREAM_LEAVE_BUTTON') | translate }}
    </button>
  `,
  styles: `
    @use 'breakpoints';

    :host {
      --pv-focus-color: #fff;

      display: flex;
      background: #1d1f2c;
      color: #fff;
    }

    button {
      display: flex;
      flex: 1 1 0;
      align-items: center;
      justify-content: center;
      gap: 0 var(--pv-space-2);
      min-block-size: 48px;
      outline-offset: -3px;
      font-size: var(--pv-font-small);
      font-weight: var(--pv-weight-medium);

      &:hover:enabled {
        background: rgb(255 255 255 / 10%);
      }

      &:disabled {
        opacity: 0.4;
      }

      @include breakpoints.below(sm) {
        flex-direction: column;
        font-size: var(--pv-font-caption);
      }
    }

    .material-icons {
      font-size: 20px;
    }
  `,
})
export class AgendaSessionVideoControlsComponent {
  readonly collapseLabels = input(false);
  readonly videoHidden = input(false);
  readonly canUsePip = input(false);

  readonly enterPipClicked = output();
  readonly toggleVideoClicked = output();
  readonly leaveSessionClicked = output();

  protected readonly toggleLabel = computed(() => {
    if (this.collapseLabels()) return 'AGENDA_SESSION_VIDEO_STREAM';
    return this.videoHidden() ? 'AGENDA_SESSION_VIDEO_SHOW_STREAM' : 'AGENDA_SESSION_VIDEO_HIDE_STREAM';
  });
}
