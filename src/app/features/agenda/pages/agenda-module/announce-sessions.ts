import { afterRenderEffect, computed, inject, untracked, type ElementRef, type Signal } from '@angular/core';
import { TranslatedLiveAnnouncerService } from '@core/app/i18n/translated-live-announcer.service';
import { isKeyboardInUse } from '@core/interaction/is-keyboard-in-use';
import { takeFocus } from '@core/interaction/take-focus';
import { FirstRenderService } from '@core/routing/first-render.service';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { formatDate } from '@core/util/time/format-date';
import { delay } from 'rxjs';
import { AgendaViewEnum, type AgendaView } from '../../data/agenda.model';

interface VisibleSessions {
  view?: AgendaView;
  currentDate?: number;
  searchTerm: string;
  sessions: readonly { id: number }[];
}

/**
 * Announces the number of sessions to screen readers when the day or the search changes. Also moves the focus to a new
 * day's sessions.
 */
export function announceSessions(
  page: Signal<VisibleSessions>,
  content: Signal<ElementRef<HTMLElement> | undefined>,
): void {
  const announcer = inject(TranslatedLiveAnnouncerService);
  const firstRender = inject(FirstRenderService);
  const visible = computed(
    () => {
      const { currentDate: day, searchTerm, sessions, view } = page();
      // The calendar shows one day even during a search, so it is announced as a day.
      const search = view === AgendaViewEnum.Calendar ? '' : searchTerm;
      return { day, search, ids: sessions.map(({ id }) => id) };
    },
    { equal: isDeepEqual },
  );

  // Waits until the sessions are rendered, because moving the focus forces a layout, which would delay the sessions.
  afterRenderEffect((onCleanup) => {
    const { day, search, ids } = visible();
    if (ids.length === 0) return;
    const focused = document.activeElement;
    const announce = () => {
      const list = content()?.nativeElement;
      announcer.announce(search ? 'AGENDA_DATE_SESSIONS_SEARCHED_ANNOUNCEMENT' : 'AGENDA_DATE_SESSIONS_ANNOUNCEMENT', {
        translateParams: { search, date: formatDate(day, 'longDate'), sessions: ids.length },
        politeness: 'assertive',
      });
      const active = document.activeElement;
      // Doesn't take the focus from a control that the user has reached in the meantime. Doesn't take it from a card
      // either, because an organiser's alert may cause a reload of the list while the user is reading the card.
      const mayMoveFocus = active?.contains(list ?? null) || (active === focused && !list?.contains(active));
      // After a tap on a button in the header, focuses the whole list instead of the current session. From there, the
      // keyboard reaches the header's buttons again in a few steps.
      const isStepping = focused?.closest('pv-agenda-module-header');
      const focusTarget = (!isStepping && list?.querySelector('.opens-here')) || list;
      if (focusTarget && mayMoveFocus && !search && !isKeyboardInUse()) takeFocus(focusTarget);
    };
    const subscription = untracked(() => firstRender.settled$.pipe(delay(0)).subscribe(announce));
    onCleanup(() => subscription.unsubscribe());
  });
}
