import { afterRenderEffect, Component, input, viewChild, type ElementRef } from '@angular/core';
import type { SearchControl } from '@core/data/search/search-control';
import { TranslatePipe } from '@ngx-translate/core';
import { SearchFieldDirective } from './search-field.directive';

@Component({
  selector: 'pv-search-input',
  imports: [SearchFieldDirective, TranslatePipe],
  template: `
    <span class="material-icons" aria-hidden="true">search</span>
    <input
      #field
      pvSearchField
      name="search"
      [attr.aria-label]="'SHARED_SEARCH' | translate"
      [placeholder]="'SHARED_SEARCH' | translate"
      (input)="searchControl().setValue(field.value)"
    />
  `,
  styleUrl: './search-input.component.scss',
})
export class SearchInputComponent {
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  readonly searchControl = input.required<SearchControl>();
  /** Whether the user has opened the search. The field gets the focus whenever this becomes true. */
  readonly opened = input(false);

  constructor() {
    afterRenderEffect(() => {
      const { value } = this.searchControl();
      const field = this.field().nativeElement;
      // Setting the same value again would disturb IME composition.
      if (field.value !== value) field.value = value;
    });
    afterRenderEffect(() => {
      if (this.opened()) this.field().nativeElement.focus();
    });
  }
}
