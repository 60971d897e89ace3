import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import type { RondeloRoom } from '../../data/rondelo.model';
import { roomTimes } from '../../data/room-times';

@Component({
  selector: 'pv-rondelo-list-item',
  imports: [BusyDirective, ImageDimensionsPipe, TranslatePipe, UnlessBrokenPipe],
  template: `
    @if (room().poster_image | imageDimensions: 1024 | unlessBroken; as poster) {
      <img class="poster pv-fill" alt="" loading="lazy" [src]="poster" />
    }
    @if (room().logo_image | unlessBroken; as logo) {
      <img class="logo" alt="" loading="lazy" [src]="logo" />
    }
    <div class="text" [style.background-color]="room().primary_colour">
      <p class="times">
        @if (openingTimes().label; as label) {
          {{ label | translate }}
        }
        <bdi>{{ openingTimes().times }}</bdi>
      </p>
      <h2>
        <button type="button" class="pv-stretched" [pvBusy]="busy()" (click)="clickedRoom.emit(room().id)">
          {{ room().name }}
        </button>
      </h2>
      @if (room().description; as description) {
        <p>{{ description }}</p>
      }
    </div>
  `,
  styleUrl: './rondelo-list-item.component.scss',
})
export class RondeloListItemComponent {
  readonly room = input.required<RondeloRoom>();
  readonly busy = input(false);
  readonly clickedRoom = output<number>();

  protected readonly openingTimes = computed(() => roomTimes(this.room()));
}
