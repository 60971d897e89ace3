import { Component, input, output } from '@angular/core';
import type { PersonInline } from '@core/people/person-inline.model';
import { SessionPeopleItemComponent } from './session-people-item.component';

@Component({
  selector: 'pv-session-people-list',
  imports: [SessionPeopleItemComponent],
  template: `
    @for (person of people(); track $index) {
      <pv-session-people-item role="listitem" [person]="person" (personClicked)="goToPerson.emit(person.id)" />
    }
  `,
  styles: `
    @use 'breakpoints';

    :host {
      --per-row: 4;

      display: flex;
      flex-wrap: wrap;
      justify-content: center;

      @include breakpoints.below(lg) {
        --per-row: 3;
      }

      @include breakpoints.below(md) {
        --per-row: 2;
      }
    }

    pv-session-people-item {
      inline-size: calc(100% / var(--per-row));
      min-inline-size: 128px;
    }
  `,
  host: { role: 'list' },
})
export class SessionPeopleListComponent {
  readonly people = input.required<readonly PersonInline[]>();
  /** The person's id. */
  readonly goToPerson = output<number>();
}
