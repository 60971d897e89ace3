import { Component, input, output } from '@angular/core';
import type { CompanyFieldVisibility, CompanyListItem } from '../data/company.model';
import { CompanyCardComponent } from './company-card/company-card.component';

@Component({
  selector: 'pv-companies-list',
  imports: [CompanyCardComponent],
  template: `
    <ul class="pv-stack">
      @for (company of companies(); track company.id) {
        <li [attr.data-row]="company.id">
          <pv-company-card
            [company]="company"
            [companyFieldVisibility]="companyFieldVisibility()"
            (companyClicked)="companyClick.emit(company)"
          />
        </li>
      }
    </ul>
  `,
  styles: `
    @use 'breakpoints';

    ul,
    li {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
    }

    @include breakpoints.from(sm) {
      ul {
        grid-template-columns: repeat(2, minmax(0, 1fr));
        gap: var(--pv-space-4);
      }
    }
  `,
})
export class CompaniesListComponent {
  readonly companies = input.required<readonly CompanyListItem[]>();
  readonly companyFieldVisibility = input<CompanyFieldVisibility>();
  readonly companyClick = output<CompanyListItem>();
}
