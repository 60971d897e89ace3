import { Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { TickerService } from '@core/util/time/ticker.service';
import { TranslatePipe } from '@ngx-translate/core';
import { combineLatest, map, takeWhile } from 'rxjs';
import { timeLeft } from './countdown';

@Component({
  selector: 'pv-countdown-timer',
  imports: [TranslatePipe],
  template: `
    @if (left(); as left) {
      <div class="countdown" role="timer">
        <div class="countdown__title">{{ title() | translate }}</div>
        <dl>
          @for (unit of units; track unit.name) {
            <div>
              <dt>{{ unit.label | translate: { count: left[unit.name] } }}</dt>
              <dd>{{ left[unit.name] }}</dd>
            </div>
          }
        </dl>
      </div>
    }
  `,
  styleUrl: './countdown-timer.component.scss',
})
export class CountdownTimerComponent {
  /** An ISO date or a timestamp in milliseconds. By default, the event's start. */
  readonly target = input<string>();
  readonly title = input('HTML_COUNTDOWN_TITLE');

  protected readonly units = [
    { name: 'days', label: 'HTML_COUNTDOWN_DAYS' },
    { name: 'hours', label: 'HTML_COUNTDOWN_HOURS' },
    { name: 'minutes', label: 'HTML_COUNTDOWN_MINUTES' },
    { name: 'seconds', label: 'HTML_COUNTDOWN_SECONDS' },
  ] as const;

  protected readonly left = toSignal(
    combineLatest([
      toObservable(this.target),
      inject(AppCoreFacadeService).getAppSettings(),
      inject(TickerService).every(1000),
    ]).pipe(
      map(([target, settings, now]) => timeLeft(target || settings?.start, now)),
      takeWhile((left) => left !== undefined, true),
    ),
  );
}
