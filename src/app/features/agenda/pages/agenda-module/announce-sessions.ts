import { afterRenderEffect, computed, inject, untracked, type ElementRef, type Signal } from '@angular/core';
import { TranslatedLiveAnnouncerService } from '@core/app/i18n/translated-live-announcer.service';
import { isKeyboardInUse } from '@core/interaction/is-keyboard-in-use';
import { takeFocus } from '@core/interaction/take-focus';
import { FirstRenderService } from '@core/routing/first-render.service';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { formatDate } from '@core/util/time/format-date';
import { delay } from 'rxjs';
import { AgendaViewEnum, type AgendaView } from '../../data/agenda.model';

interface Shown {
  view?: AgendaView;
  currentDate?: number;
  searchTerm: string;
  sessions: readonly { id: number }[];
}

/** Tells screen readers what a day or a search holds, whenever that changes. A day also takes the focus, where it opens. */
export function announceSessions(page: Signal<Shown>, content: Signal<ElementRef<HTMLElement> | undefined>): void {
  const announcer = inject(TranslatedLiveAnnouncerService);
  const firstRender = inject(FirstRenderService);
  const shown = computed(
    () => {
      const { currentDate: day, searchTerm, sessions, view } = page();
      // The calendar shows one day even during a search, so it is announced as a day.
      const search = view === AgendaViewEnum.Calendar ? '' : searchTerm;
      return { day, search, ids: sessions.map(({ id }) => id) };
    },
    { equal: isDeepEqual },
  );

  // Waits until the sessions are drawn. Moving the focus makes the browser lay out the page, which would delay them.
  afterRenderEffect((onCleanup) => {
    const { day, search, ids } = shown();
    if (ids.length === 0) return;
    const focused = document.activeElement;
    const announce = () => {
      const list = content()?.nativeElement;
      announcer.announce(search ? 'AGENDA_DATE_SESSIONS_SEARCHED_ANNOUNCEMENT' : 'AGENDA_DATE_SESSIONS_ANNOUNCEMENT', {
        translateParams: { search, date: formatDate(day, 'longDate'), sessions: ids.length },
        politeness: 'assertive',
      });
      const active = document.activeElement;
      // If the user has gone on to a control meanwhile, the focus stays there. So it does on a card, as an alert may bring
      // other sessions to whoever is reading.
      const isFree = active?.contains(list ?? null) || (active === focused && !list?.contains(active));
      // Whoever steps through the days, or changes the tab, has the buttons for it close by.
      const isStepping = focused?.closest('pv-agenda-module-header');
      const place = (!isStepping && list?.querySelector('.opens-here')) || list;
      if (place && isFree && !search && !isKeyboardInUse()) takeFocus(place);
    };
    const drawn = untracked(() => firstRender.settled$.pipe(delay(0)).subscribe(announce));
    onCleanup(() => drawn.unsubscribe());
  });
}
