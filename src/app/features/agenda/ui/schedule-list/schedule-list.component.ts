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
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { gentleScrollBehavior } from '@shared/directives/scroll-behavior';
import { NearViewportComponent } from '@shared/near-viewport/near-viewport.component';
import type { EnabledFeatures } from '../../data/agenda.model';
import { isOnNow } from '../../data/session-times';
import type { SessionListItem, SessionWithExpanded } from '../../data/session.model';
import { AgendaCardComponent } from '../agenda-card/agenda-card.component';

const CARDS_IN_A_BLOCK = 4;

/** Session cards, however many: only the blocks of cards near the screen are drawn. */
@Component({
  selector: 'pv-schedule-list',
  imports: [AgendaCardComponent, NearViewportComponent, TranslatePipe],
  templateUrl: './schedule-list.component.html',
  styles: `
    :host {
      display: block;
      padding-block-start: var(--pv-space-1);
      overflow-y: clip;
    }

    pv-near-viewport {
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
  readonly flatCardStyling = input(false);

  readonly sessionClick = output<SessionListItem>();
  readonly sessionExpanded = output<SessionListItem>();
  readonly ticketClick = output<SessionListItem>();

  /** Cards come and go as the user scrolls, so which are open is remembered here. */
  protected readonly openIds = new Set<number>();
  protected readonly isOnNow = isOnNow;

  protected readonly blocks = computed(() => {
    const sessions = this.sessions();
    return Array.from({ length: Math.ceil(sessions.length / CARDS_IN_A_BLOCK) }, (_, block) => {
      const offset = block * CARDS_IN_A_BLOCK;
      return { offset, sessions: sessions.slice(offset, offset + CARDS_IN_A_BLOCK) };
    });
  });

  /** A session that was listed before does not pull the list to itself by coming on later. */
  private readonly firstOn = linkedSignal<readonly SessionWithExpanded[], number | undefined>({
    source: this.sessions,
    computation: (sessions, previous) => {
      const id = this.scrollToFirstOn() ? sessions.find(({ slim }) => isOnNow(slim))?.slim.id : undefined;
      return previous?.source.some(({ slim }) => slim.id === id) ? previous.value : id;
    },
  });

  /** The block at which the list opens. */
  protected readonly firstBlock = computed(() => {
    const index = this.sessions().findIndex(({ slim }) => slim.id === this.firstOn());
    return Math.floor(Math.max(index, 0) / CARDS_IN_A_BLOCK);
  });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect(() => {
      const id = this.firstOn();
      if (id === undefined) return;
      // Gliding over blocks whose heights are still estimates would miss the card.
      const behavior = untracked(this.firstBlock) > 1 ? 'instant' : gentleScrollBehavior();
      host.querySelector(`.pv-schedule-list-item-${id}`)?.scrollIntoView({ behavior });
    });
  }
}
