import { Component, input } from '@angular/core';
import type { SearchControl } from '@core/data/search/search-control';
import { SearchInputComponent } from '../search-input/search-input.component';

/** The band above a list: the search field, then whatever the page adds, such as a filter button. */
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
