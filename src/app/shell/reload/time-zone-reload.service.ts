import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { becomesVisible$ } from '@core/util/streams/becomes-visible';
import { filter, fromEvent, merge, startWith, switchMap } from 'rxjs';
import { AppReloadService } from './app-reload.service';
import { UnsavedInputService } from './unsaved-input.service';

const HALF_A_YEAR_MS = 182 * 24 * 60 * 60 * 1000;

/**
 * Reloads the app after a flight to another time zone, because values such as a session's day were computed in the old
 * time zone. Waits until the app is visible. If a reload would interrupt the user, such as during a video, checks again
 * on the next navigation, or when the device is online again.
 */
@Service()
export class TimeZoneReloadService {
  private readonly appReload = inject(AppReloadService);
  private readonly router = inject(Router);
  private readonly unsavedInput = inject(UnsavedInputService);

  constructor() {
    // Compares the offsets of two seasons, so that the switch to summer time doesn't cause a reload.
    const seasons = [Date.now(), Date.now() + HALF_A_YEAR_MS].map((time) => new Date(time));
    const zone = () => seasons.map((season) => season.getTimezoneOffset()).join();
    const initialZone = zone();
    const navigated$ = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    becomesVisible$
      .pipe(
        filter(() => zone() !== initialZone),
        switchMap(() => merge(navigated$, fromEvent(window, 'online')).pipe(startWith(null))),
        filter(() => this.appReload.canReload(this.router.url) && this.interruptsNothing()),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.appReload.reload());
  }

  private interruptsNothing(): boolean {
    const players = [...document.querySelectorAll<HTMLMediaElement>('mux-player, video')];
    const isPlaying = !!document.pictureInPictureElement || players.some(({ paused }) => !paused);
    // The content of an iframe is unknown, and may be a video call.
    const mayBeCall = !!document.querySelector('main :is(iframe, pv-audio-player)');
    return navigator.onLine && !isPlaying && !mayBeCall && !this.unsavedInput.hasUnsavedInput();
  }
}
