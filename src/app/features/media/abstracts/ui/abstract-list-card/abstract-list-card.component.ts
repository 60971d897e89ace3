import { Component, computed, input, linkedSignal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { sizedImageUrl } from '@core/images/image-dimensions';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { ConcatPipe } from '@shared/pipes/concat.pipe';
import { CounterComponent } from '../../../ui/counter/counter.component';
import type { AbstractRow, AbstractsModuleSettings } from '../../data/abstract.model';
import { AbstractTagListComponent } from '../abstract-tag-list/abstract-tag-list.component';

/** Links to the submission, below the route of the list that shows it. */
@Component({
  selector: 'pv-abstract-list-card',
  imports: [AbstractTagListComponent, ConcatPipe, CounterComponent, PersonIconComponent, RouterLink, TranslatePipe],
  templateUrl: './abstract-list-card.component.html',
  styleUrl: './abstract-list-card.component.scss',
  host: { class: 'pv-card' },
})
export class AbstractListCardComponent {
  readonly submission = input.required<AbstractRow>();
  readonly module = input.required<AbstractsModuleSettings | null>();

  /** Emptied when it does not load. */
  protected readonly thumbnail = linkedSignal(() => sizedImageUrl(this.submission().thumbnail, 960));
  protected readonly authors = computed(
    () => this.submission().authors?.map(({ first_name, last_name }) => `${first_name} ${last_name}`) ?? [],
  );
}
