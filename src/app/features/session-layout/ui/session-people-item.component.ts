import { Component, computed, input, output } from '@angular/core';
import type { PersonInline } from '@core/people/person-inline.model';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';

@Component({
  selector: 'pv-session-people-item',
  imports: [PersonIconComponent],
  template: `
    <button type="button" (click)="personClicked.emit()">
      <pv-person-icon size="xlarge" [person]="person()" [srcSize]="160" />
      <span class="name">{{ name() }}</span>
      @if (person().job_title; as jobTitle) {
        <span class="pv-muted">{{ jobTitle }}</span>
      }
      @if (person().company; as company) {
        <span class="pv-muted">{{ company }}</span>
      }
    </button>
  `,
  styles: `
    :host {
      display: grid;
    }

    button {
      display: flex;
      flex-direction: column;
      align-items: center;
      padding: var(--pv-space-3) var(--pv-space-2);
      border-radius: var(--pv-radius-medium);
      overflow-wrap: anywhere;
      text-align: center;

      &:hover {
        background: var(--pv-subtle-background);
      }
    }

    .name {
      margin-block-start: var(--pv-space-2);
      font-weight: var(--pv-weight-strong);
    }
  `,
})
export class SessionPeopleItemComponent {
  readonly person = input.required<PersonInline>();
  readonly personClicked = output();

  protected readonly name = computed(() => {
    const { title, first_name, last_name } = this.person();
    return [title, first_name, last_name].filter(Boolean).join(' ');
  });
}
