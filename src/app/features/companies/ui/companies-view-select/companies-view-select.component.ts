import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { CompaniesViewMode } from '../../data/company.model';

/**
 * A pill with the view's name as the server stores it. An invisible `select` covers the pill, so that a tap opens the
 * options.
 */
@Component({
  selector: 'pv-companies-view-select',
  imports: [TranslatePipe],
  template: `
    <span class="label" aria-hidden="true">{{ viewMode() }}</span>
    <span class="material-icons" aria-hidden="true">expand_more</span>
    <select
      #select
      [attr.aria-label]="'COMPANIES_ARIA_LABEL_FILTER' | translate: { viewMode: viewMode() }"
      [value]="viewMode()"
      (change)="viewModeChange.emit(select.value === 'groups' ? 'groups' : 'companies')"
    >
      <option value="groups">{{ 'COMPANIES_COMPANY_GROUPS' | translate }}</option>
      <option value="companies">{{ 'COMPANIES' | translate }}</option>
    </select>
  `,
  styleUrl: './companies-view-select.component.scss',
})
export class CompaniesViewSelectComponent {
  readonly viewMode = input<CompaniesViewMode>();
  readonly viewModeChange = output<CompaniesViewMode>();
}
