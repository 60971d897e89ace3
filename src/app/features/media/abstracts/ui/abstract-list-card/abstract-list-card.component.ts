import { Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { fullName } from '@core/people/full-name';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { CounterComponent } from '../../../ui/counter.component';
import type { AbstractRow, AbstractsModuleSettings } from '../../data/abstract.model';
import { AbstractTagListComponent } from '../abstract-tag-list.component';

/** Use only on the list page: the card's link to the submission is relative to that page's route. */
@Component({
  selector: 'pv-abstract-list-card',
  imports: [
    AbstractTagListComponent,
    CounterComponent,
    ImageDimensionsPipe,
    PersonIconComponent,
    RouterLink,
    TranslatePipe,
    UnlessBrokenPipe,
  ],
  templateUrl: './abstract-list-card.component.html',
  styleUrl: './abstract-list-card.component.scss',
  host: { class: 'pv-card pv-card--tappable' },
})
export class AbstractListCardComponent {
  readonly submission = input.required<AbstractRow>();
  readonly module = input.required<AbstractsModuleSettings | null>();

  protected readonly fullName = fullName;
  protected readonly authors = computed(() => this.submission().authors.map(fullName).filter(Boolean).join(', '));
}
