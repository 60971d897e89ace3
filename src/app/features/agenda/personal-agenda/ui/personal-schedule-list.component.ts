import { afterNextRender, Component, ElementRef, inject, input, output } from '@angular/core';
import { scrollWithoutHidingField } from '@core/interaction/scroll-without-hiding-field';
import { PageStateService } from '@core/navigation/history/page-state.service';
import { injectNow } from '@core/util/time/ticker.service';
import { TranslatePipe } from '@ngx-translate/core';
import type { EnabledFeatures } from '../../data/agenda.model';
import { findCurrentOwnSession, isOnNow } from '../../data/session-times';
import type { ExpandedSession } from '../../data/session.model';
import { AgendaCardComponent } from '../../ui/agenda-card/agenda-card.component';
import type { ScheduledItem, ScheduledSession } from '../data/scheduled-item.model';
import { MeetingCardComponent } from './meeting-card.component';

@Component({
  selector: 'pv-personal-agenda-schedule-list',
  imports: [AgendaCardComponent, MeetingCardComponent, TranslatePipe],
  template: `
    @for (item of items(); track item.session?.id ?? 'meeting ' + item.meeting_id) {
      @if (item.session; as session) {
        <pv-agenda-card
          role="listitem"
          [attr.data-row]="session.id"
          [attr.aria-label]="'AGENDA_EVENT_ACTION' | translate"
          [session]="session"
          [expandedSession]="expandedSessions()[session.id]"
          [enabledFeatures]="everyFeature"
          [isOnNow]="isOnNow(session, now())"
          [showTicket]="false"
          [flatStyling]="true"
          (sessionClick)="itemClick.emit(item)"
          (sessionExpanded)="sessionExpanded.emit(session)"
        />
      } @else {
        <pv-personal-agenda-meeting-card
          role="listitem"
          [attr.data-row]="'meeting ' + item.meeting_id"
          [meeting]="item"
          (meetingClick)="itemClick.emit(item)"
        />
      }
    }
  `,
  host: { role: 'list' },
})
export class PersonalScheduleListComponent {
  readonly items = input.required<readonly ScheduledItem[]>();
  readonly expandedSessions = input.required<Record<number, ExpandedSession>>();

  readonly itemClick = output<ScheduledItem>();
  readonly sessionExpanded = output<ScheduledSession>();

  protected readonly isOnNow = isOnNow;
  protected readonly now = injectNow();
  protected readonly everyFeature: Required<EnabledFeatures> = {
    expand_show_documents: true,
    expand_show_features: true,
    expand_show_location: true,
    expand_show_speakers: true,
    expand_show_subtitle: true,
  };

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // If the user has returned with the browser's Back button, keeps the restored scroll position instead of scrolling
    // to the current item.
    if (inject(PageStateService).restoredRows()) return;
    afterNextRender(() => {
      const currentItem = findCurrentOwnSession(this.items());
      const index = currentItem ? this.items().indexOf(currentItem) : -1;
      const row = host.children.item(index);
      if (row && index > 0) scrollWithoutHidingField(row);
    });
  }
}
