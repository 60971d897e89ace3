import { Component, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { topOverlay } from '@core/overlays/dialogs/top-overlay';
import { elapsedMs } from '@core/util/time/elapsed';
import type { ScheduledItem } from '@features/agenda/personal-agenda/data/scheduled-item.model';
import { TranslatePipe } from '@ngx-translate/core';
import { timer } from 'rxjs';
import { nextItemStatus } from '../../data/now-next-rules';
import { NowNextCardComponent } from '../now-next-card/now-next-card.component';

@Component({
  selector: 'pv-now-next-single-dialog',
  imports: [NowNextCardComponent, TranslatePipe],
  template: `
    @let next = 'NOW_NEXT_NEXT_LABEL' | translate;
    <h2>{{ 'NOW_NEXT_TITLE' | translate }}</h2>
    <pv-now-next-card [item]="nextItem()" [appBanner]="appBanner()" (itemClicked)="goToItem.emit()" />
    <div class="buttons">
      <button type="button" (click)="closeClicked.emit()">{{ 'NOW_NEXT_EXIT_LABEL' | translate }}</button>
      <button type="button" class="next" (click)="goToItem.emit()">
        {{ next }}
        <span class="fill" aria-hidden="true" [style.--time.ms]="autoNavigateTime">{{ next }}</span>
      </button>
    </div>
  `,
  styleUrl: './now-next-single-dialog.component.scss',
})
export class NowNextSingleDialogComponent {
  readonly nextItem = input.required<ScheduledItem>();
  readonly appBanner = input<string | null>();
  readonly goToItem = output();
  readonly closeClicked = output();

  protected readonly autoNavigateTime = 30_000;

  constructor() {
    const openedAt = Date.now();
    timer(this.autoNavigateTime)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        // Don't navigate if the user might not have seen the dialog, or has moved on.
        const isSeen = elapsedMs(openedAt) < 2 * this.autoNavigateTime && !document.hidden && !isInFullScreen();
        const isOver = nextItemStatus(this.nextItem(), Date.now()) === 'ended';
        if (isOver || (isSeen && isTextFocused())) this.closeClicked.emit();
        else if (isSeen && !hasMovedOn()) this.goToItem.emit();
      });
  }
}

function isInFullScreen(): boolean {
  // On iPhones, only the player reports full screen.
  const player = document.querySelector<Element & { mediaController?: Element }>('mux-player');
  return !!document.fullscreenElement || !!player?.mediaController?.hasAttribute('mediaisfullscreen');
}

/**
 * Whether another dialog is open, or the user has focused a control of the page with the keyboard. Focus from a tap
 * doesn't count.
 */
function hasMovedOn(): boolean {
  const dialog = topOverlay('ion-alert, ion-modal, ion-popover:not(.now-next-popover), ion-action-sheet');
  // Ionic's buttons focus an inner element, and mark their host with the class `ion-focused`.
  return !!dialog || !!document.activeElement?.matches('main :is(:focus-visible, .ion-focused):not(:read-write)');
}

/**
 * Whether the focused field contains text. A chat's field is empty after the user has sent a message, and then doesn't
 * count.
 */
function isTextFocused(): boolean {
  const field: (Element & { value?: string }) | null = document.activeElement;
  return !!field?.matches(':read-write') && !!(field.value ?? field.textContent);
}
