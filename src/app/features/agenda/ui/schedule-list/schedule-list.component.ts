import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  untracked,
  viewChildren,
} from '@angular/core';
import { scrollWithoutHidingField } from '@core/interaction/scroll-without-hiding-field';
import { PageStateService } from '@core/navigation/history/page-state.service';
import { injectNow } from '@core/util/time/ticker.service';
import { TranslatePipe } from '@ngx-translate/core';
import { preferredScrollBehavior } from '@shared/scrolling/scroll-behavior';
import type { EnabledFeatures } from '../../data/agenda.model';
import { findCurrentOwnSession, findCurrentSession, isOnNow } from '../../data/session-times';
import type { SessionListItem, SessionWithExpanded } from '../../data/session.model';
import { AgendaCardComponent } from '../agenda-card/agenda-card.component';
import { VirtualScrollBlocks } from './virtual-scroll-blocks';

const CARDS_IN_A_BLOCK = 4;

/** A list of session cards. If it is long, renders only the blocks of cards in or near the viewport. */
@Component({
  selector: 'pv-schedule-list',
  imports: [AgendaCardComponent, TranslatePipe],
  templateUrl: './schedule-list.component.html',
  styles: `
    :host {
      display: block;
      padding-block-start: var(--pv-space-1);
    }

    .block {
      display: flow-root;
    }

    pv-agenda-card:not(.flat-styling) {
      margin-block-end: var(--pv-space-3);
    }

    pv-agenda-card {
      scroll-margin-block-start: var(--pv-scroll-margin, var(--pv-space-3));
    }
  `,
  host: { class: 'pv-list-cards pv-agenda-list-cards', role: 'list' },
})
export class ScheduleListComponent {
  readonly sessions = input.required<readonly SessionWithExpanded[]>();
  readonly enabledFeatures = input.required<EnabledFeatures>();
  readonly personalAgendaSessions = input<readonly number[]>([]);
  readonly togglingSessionsInProgress = input<readonly number[]>([]);
  readonly showTicket = input(true);
  readonly showDayDate = input(false);
  readonly scrollToFirstOn = input(false);
  /**
   * During a break, scrolls to the next session. Don't set this for search results, because the user may be looking for
   * a past session.
   */
  readonly scrollToNext = input(false);
  readonly isPersonalAgenda = input(false);
  readonly flatCardStyling = input(false);
  /** Identifies the list's day and filter. When this changes, the list returns to its initial scroll position. */
  readonly resetKey = input<unknown>();

  readonly sessionClick = output<SessionListItem>();
  readonly sessionExpanded = output<SessionListItem>();
  readonly ticketClick = output<SessionListItem>();

  /**
   * The ids of expanded cards. The cards can't store this themselves, because they are removed when they scroll out of
   * view.
   */
  protected readonly openIds = new Set<number>();
  protected readonly isOnNow = isOnNow;
  protected readonly now = injectNow();

  protected readonly blocks = computed(() => {
    const sessions = this.sessions();
    return Array.from({ length: Math.ceil(sessions.length / CARDS_IN_A_BLOCK) }, (_, index) => {
      const offset = index * CARDS_IN_A_BLOCK;
      return { index, offset, sessions: sessions.slice(offset, offset + CARDS_IN_A_BLOCK) };
    });
  });

  /**
   * The rows that were visible when the user left the page. If the user returns with the browser's Back button, the
   * list opens at these rows, not at the current session.
   */
  private readonly restoredRows = inject(PageStateService).restoredRows();

  /** The session to which the list scrolls as it opens. Later changes to the sessions don't scroll the list. */
  protected readonly scrollTargetId = linkedSignal<unknown, number | undefined>({
    source: this.resetKey,
    computation: (_, previous) => {
      if (!this.scrollToFirstOn() || (!previous && this.restoredRows)) return undefined;
      const sessions = untracked(this.sessions).map(({ slim }) => slim);
      const findNext = this.isPersonalAgenda() ? findCurrentOwnSession : findCurrentSession;
      return (this.scrollToNext() ? findNext(sessions) : sessions.find((session) => isOnNow(session)))?.id;
    },
  });

  /** The blocks that contain the initially visible cards. */
  private readonly initialBlocks = computed(() => {
    const id = this.scrollTargetId() ?? this.restoredRows?.[0]?.id;
    const index = Math.max(
      this.sessions().findIndex(({ slim }) => String(slim.id) === String(id)),
      0,
    );
    return [index, index + CARDS_IN_A_BLOCK - 1].map((card) => Math.floor(card / CARDS_IN_A_BLOCK));
  });

  private readonly boxes = viewChildren<ElementRef<HTMLElement>>('box');
  protected readonly virtualScroll = new VirtualScrollBlocks({
    boxes: this.boxes,
    initialBlocks: this.initialBlocks,
    resetKey: this.resetKey,
  });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect(() => {
      const id = this.scrollTargetId();
      if (id === undefined) return;
      this.resetKey();
      // Scrolls again when the blocks above the card get their real heights, because not every browser then keeps the
      // card in place.
      this.virtualScroll.isSettled();
      // Scrolls smoothly only to a card in the first block. Smooth scrolling would miss any other card, because the
      // heights of the blocks above it are still estimates.
      const behavior = untracked(this.initialBlocks)[0] === 0 ? preferredScrollBehavior() : 'instant';
      const card = host.querySelector(`.pv-schedule-list-item-${id}`);
      if (card) scrollWithoutHidingField(card, behavior);
    });
  }
}
