import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { becomesVisible$ } from '@core/util/streams/becomes-visible';
import { filter, fromEvent, merge, startWith, switchMap } from 'rxjs';
import { AppReloadService } from './app-reload.service';
import { UnsavedInputService } from './unsaved-input.service';

const HALF_A_YEAR_MS = 182 * 24 * 60 * 60 * 1000;

/**
 * Whoever lands with the app open is in another time zone, but what it has worked out by then, such as a session's day,
 * is in the old one. So the app is opened anew once they look at it. If that would cost them something, it waits for the
 * next page.
 */
@Service()
export class TimeZoneReloadService {
  private readonly appReload = inject(AppReloadService);
  private readonly router = inject(Router);
  private readonly unsavedInput = inject(UnsavedInputService);

  constructor() {
    // In two seasons, as summer time is no journey.
    const seasons = [Date.now(), Date.now() + HALF_A_YEAR_MS].map((time) => new Date(time));
    const zone = () => seasons.map((season) => season.getTimezoneOffset()).join();
    const home = zone();
    const arrivals$ = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    becomesVisible$
      .pipe(
        filter(() => zone() !== home),
        switchMap(() => merge(arrivals$, fromEvent(window, 'online')).pipe(startWith(null))),
        filter(() => this.appReload.canReload(this.router.url) && this.costsNothing()),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.appReload.reload());
  }

  private costsNothing(): boolean {
    const players = [...document.querySelectorAll<HTMLMediaElement>('mux-player, video')];
    const isPlaying = !!document.pictureInPictureElement || players.some(({ paused }) => !paused);
    // Nobody knows what goes on in a frame. It may be a call.
    const mayBeCall = !!document.querySelector('main :is(iframe, pv-audio-player)');
    return navigator.onLine && !isPlaying && !mayBeCall && !this.unsavedInput.hasUnsavedInput();
  }
}
