import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { PersonListItem } from '../data/person.model';
import { PeopleCardComponent } from './people-card/people-card.component';

/**
 * A list or a grid of people. Both layouts use the same cards, so that a card keeps its presence listener when the
 * width changes.
 */
@Component({
  selector: 'pv-people-list',
  imports: [PeopleCardComponent, TranslatePipe],
  template: `
    <ul class="pv-stack" [class.people-grid]="showGrid()" [attr.aria-label]="'PEOPLE_ARIA_LABEL_LIST' | translate">
      @for (person of people(); track person.id) {
        <li [attr.data-row]="person.id">
          <pv-people-card
            canClick
            displayStatus
            [person]="person"
            [mode]="showGrid() ? 'grid' : 'auto'"
            (personClicked)="goToDetails.emit(person.id)"
          />
        </li>
      }
    </ul>
  `,
  styles: `
    @use 'breakpoints';

    :host {
      display: block;
    }

    li {
      display: grid;
    }

    .people-grid {
      display: grid;
      grid-template-columns: repeat(5, minmax(0, 1fr));
    }

    // From lg up, a card is a wide row. Between sm and lg, two cards fit side by side.
    @include breakpoints.below(lg) {
      @include breakpoints.from(sm) {
        ul {
          display: grid;
          grid-template-columns: repeat(2, minmax(0, 1fr));
          gap: var(--pv-space-4);
        }
      }
    }
  `,
})
export class PeopleListComponent {
  readonly people = input.required<readonly PersonListItem[]>();
  readonly showGrid = input(false);
  readonly goToDetails = output<number>();
}
