import { booleanAttribute, Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FirebaseService } from '@core/data/presence/firebase.service';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { TranslatePipe } from '@ngx-translate/core';
import { distinctUntilChanged, startWith, switchMap } from 'rxjs';

/** Shows whether a person is online on any of their devices. Shows "offline" until the status has loaded. */
@Component({
  selector: 'pv-online-status',
  imports: [TranslatePipe],
  template: `
    <span class="online-status" [class.indicator-only]="indicatorOnly()">
      <span
        class="online-status__indicator"
        [class.online-status__indicator--online]="isOnline()"
        [class.online-status__indicator--offline]="!isOnline()"
      ></span>
      <span [class.pv-visually-hidden]="indicatorOnly()">{{
        (isOnline() ? 'PEOPLE_ONLINE' : 'PEOPLE_OFFLINE') | translate
      }}</span>
    </span>
  `,
  styleUrl: './online-status.component.scss',
})
export class OnlineStatusComponent {
  private readonly presence = inject(FirebaseService);

  readonly deviceIds = input<readonly string[] | null | undefined>([]);
  readonly indicatorOnly = input(false, { transform: booleanAttribute });

  protected readonly isOnline = toSignal(
    toObservable(this.deviceIds).pipe(
      distinctUntilChanged((before, after) => isDeepEqual(before, after)),
      switchMap((deviceIds) => this.presence.isOnline(deviceIds ?? []).pipe(startWith(false))),
    ),
    { initialValue: false },
  );
}
