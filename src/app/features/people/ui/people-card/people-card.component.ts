import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { injectIsPartVisible } from '@core/people/people-visibility.token';
import { TranslatePipe } from '@ngx-translate/core';
import { IfAuthenticatedDirective } from '@shared/directives/if-authenticated.directive';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import type { ContactablePerson } from '../../data/person.model';
import { OnlineStatusComponent } from '../online-status/online-status.component';

/** A person in a list or a grid. The projected content is the row of actions. */
@Component({
  selector: 'pv-people-card',
  imports: [
    IfAuthenticatedDirective,
    ImageDimensionsPipe,
    OnlineStatusComponent,
    PersonIconComponent,
    PersonNameComponent,
    TranslatePipe,
    UnlessBrokenPipe,
  ],
  templateUrl: './people-card.component.html',
  styleUrl: './people-card.component.scss',
  host: { '(click)': 'onClick()' },
})
export class PeopleCardComponent {
  readonly person = input<ContactablePerson | null>();
  /**
   * "auto": the portrait is next to the text on wide screens, and otherwise above it. "grid", for cards in a grid: the
   * portrait is always above the text.
   */
  readonly mode = input<'auto' | 'grid'>('auto');
  readonly displayMoreButton = input(false, { transform: booleanAttribute });
  readonly displayActions = input(false, { transform: booleanAttribute });
  readonly displayStatus = input(false, { transform: booleanAttribute });
  readonly canClick = input(false, { transform: booleanAttribute });

  readonly moreButtonClicked = output<MouseEvent>();
  readonly personClicked = output();

  protected readonly isPartVisible = injectIsPartVisible(this.person);
  protected readonly subtext = computed(() =>
    [this.person()?.job_title, this.person()?.company].filter(Boolean).join(' | '),
  );

  protected onClick(): void {
    if (this.canClick()) this.personClicked.emit();
  }
}
