import { Component, input, output } from '@angular/core';
import type { CompanyGroup } from '../data/company.model';

@Component({
  selector: 'pv-companies-list-groups',
  template: `
    <ul class="pv-stack">
      @for (group of companyGroups(); track group.uuid) {
        <li [attr.data-row]="group.uuid">
          <button
            type="button"
            class="pv-card pv-card--padded pv-card--tappable"
            [class]="'pv-company-group-list-item-' + group.uuid"
            (click)="companyGroupClick.emit(group)"
          >
            {{ group.label }}
            <span class="material-icons pv-mirror" aria-hidden="true">arrow_forward</span>
          </button>
        </li>
      }
    </ul>
  `,
  styles: `
    @use 'colours';

    button {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--pv-space-3);
      inline-size: 100%;
      font-weight: var(--pv-weight-strong);
    }

    .material-icons {
      color: colours.on-card(primary);
    }
  `,
})
export class CompaniesListGroupsComponent {
  readonly companyGroups = input.required<readonly CompanyGroup[]>();
  readonly companyGroupClick = output<CompanyGroup>();
}
