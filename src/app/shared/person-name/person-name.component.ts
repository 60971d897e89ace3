import { Component, computed, inject, input } from '@angular/core';
import type { PeopleVisibility } from '@core/people/people-visibility.model';
import { PEOPLE_VISIBILITY } from '@core/people/people-visibility.token';
import type { PersonIdentity } from '@core/people/person-inline.model';

/** Shows the parts of a name that the event's visibility rules allow. Until the rules are loaded, it shows nothing. */
@Component({
  selector: 'pv-person-name',
  template: `
    @if (name()) {
      <span class="person-name">{{ name() }}</span>
    }
    @if (pronouns()) {
      <span class="person-name__suffix"> ({{ pronouns() }})</span>
    }
    <ng-content />
  `,
  styles: `
    .person-name {
      margin-inline-start: var(--pv-person-name-m-l);
      color: var(--pv-person-name-color);
      font-size: var(--pv-person-name-size);
      font-weight: var(--pv-person-name-weight);
    }

    .person-name__suffix {
      margin-inline-start: var(--pv-person-name-suffix-m-l);
      color: var(--pv-person-name-suffix-color);
      font-size: var(--pv-person-name-suffix-size);
      font-weight: var(--pv-person-name-suffix-weight);
    }
  `,
})
export class PersonNameComponent {
  private readonly visibility = inject(PEOPLE_VISIBILITY);

  readonly person = input<PersonIdentity | null>();
  /** The parts to leave out: "title", "pronouns" or "title pronouns". */
  readonly excludes = input('');

  protected readonly name = computed(() =>
    [this.optionalPart('title'), this.part('first_name'), this.part('last_name')].filter(Boolean).join(' '),
  );
  protected readonly pronouns = computed(() => this.optionalPart('pronouns'));

  private part(name: keyof PersonIdentity & keyof PeopleVisibility): string {
    return (this.visibility()?.[name] && this.person()?.[name]) || '';
  }

  private optionalPart(name: 'title' | 'pronouns'): string {
    return this.excludes().includes(name) ? '' : this.part(name);
  }
}
