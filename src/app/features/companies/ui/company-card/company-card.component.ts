import { Component, computed, input, output } from '@angular/core';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { shownFields } from '../../data/company-fields';
import type { CompanyFieldVisibility, CompanyListItem } from '../../data/company.model';

@Component({
  selector: 'pv-company-card',
  imports: [ImageDimensionsPipe, UnlessBrokenPipe],
  templateUrl: './company-card.component.html',
  styleUrl: './company-card.component.scss',
})
export class CompanyCardComponent {
  readonly company = input.required<CompanyListItem>();
  readonly companyFieldVisibility = input<CompanyFieldVisibility>();
  readonly companyClicked = output();

  protected readonly details = computed(() => {
    const { company_name, location, groups } = shownFields(this.company(), this.companyFieldVisibility());
    const lines = [
      { icon: 'place', text: location?.map(({ location_name }) => location_name).join(' | ') },
      { icon: 'group', text: groups?.map(({ label }) => label).join(' | ') },
    ].filter(({ text }) => text);
    return company_name || lines.length > 0 ? { name: company_name, lines } : undefined;
  });
}
