import {
  afterNextRender,
  Component,
  computed,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { readResource } from '@core/data/loading/read-resource';
import { filterItemsByTerm } from '@core/util/collections/filter-items';
import type { CompanyListItem } from '@features/companies/data/company.model';
import { TranslatePipe } from '@ngx-translate/core';
import { SearchFieldDirective } from '@shared/search-input/search-field.directive';
import { CompanyIconComponent } from '../../ui/company-icon.component';
import { ChoiceRowComponent } from '../choice-row.component';
import { MeetingFormService } from '../meeting-form.service';

/** Selects one of the companies that have representatives. */
@Component({
  selector: 'pv-meetings-company-select',
  imports: [ChoiceRowComponent, CompanyIconComponent, SearchFieldDirective, TranslatePipe],
  templateUrl: './company-select.component.html',
  styleUrl: './company-select.component.scss',
})
export class MeetingsCompanySelectComponent {
  private readonly readRetry = inject(ReadRetryService);
  private readonly injector = inject(Injector);
  private readonly meetingFormService = inject(MeetingFormService);

  readonly selectedCompany = input<CompanyListItem>();
  readonly changeCompany = output<CompanyListItem | undefined>();

  /** The search field, or the button that replaces it once a company is selected. */
  private readonly control = viewChild.required<ElementRef<HTMLElement>>('control');
  protected readonly companies = readResource({
    read: () => this.meetingFormService.getCompanies(),
    suppressErrorToast: true,
  });

  protected readonly search = linkedSignal({ source: this.selectedCompany, computation: () => '' });
  protected readonly displayResults = linkedSignal({ source: this.selectedCompany, computation: () => false });

  protected readonly results = computed(() => {
    const companies = this.companies.value() ?? [];
    const staffed = companies.filter(({ representatives }) => representatives.length > 0);
    return filterItemsByTerm(staffed, this.search(), ['company_name']);
  });

  protected openResults(): void {
    if (this.companies.status() === 'failed') this.readRetry.tryAgain();
    this.displayResults.set(true);
  }

  protected onSelectCompany(company: CompanyListItem | undefined): void {
    this.changeCompany.emit(company);
    afterNextRender(() => this.control().nativeElement.focus(), { injector: this.injector });
  }
}
