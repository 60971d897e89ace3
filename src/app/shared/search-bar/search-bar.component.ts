import { Component, input } from '@angular/core';
import type { SearchControl } from '@core/data/search/search-control';
import { SearchInputComponent } from '../search-input/search-input.component';

/** The bar above a list, with the search field and the page's own controls, such as a filter button. */
@Component({
  selector: 'pv-search-bar',
  imports: [SearchInputComponent],
  template: `
    <pv-search-input [searchControl]="search()" />
    <ng-content />
  `,
  styleUrl: './search-bar.component.scss',
})
export class SearchBarComponent {
  readonly search = input.required<SearchControl>();
}
