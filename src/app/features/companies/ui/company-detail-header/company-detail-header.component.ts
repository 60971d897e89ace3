import { Component, input, output } from '@angular/core';
import type { Location } from '@features/maps/data/location.model';
import { mapTargetOf } from '@features/maps/data/location.service';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import type { ShownFields } from '../../data/company-fields';
import type { Company } from '../../data/company.model';

@Component({
  selector: 'pv-company-detail-header',
  imports: [UnlessBrokenPipe],
  templateUrl: './company-detail-header.component.html',
  styleUrl: './company-detail-header.component.scss',
})
export class CompanyDetailHeaderComponent {
  readonly company = input.required<Company>();
  readonly visibleFields = input.required<ShownFields>();
  readonly locationOpen = output<Location>();

  protected readonly mapTargetOf = mapTargetOf;
}
