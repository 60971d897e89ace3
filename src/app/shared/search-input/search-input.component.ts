import { Component, input } from '@angular/core';
import { ReactiveFormsModule, type FormControl } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-search-input',
  imports: [ReactiveFormsModule, TranslatePipe],
  template: `
    <span class="material-icons" aria-hidden="true">search</span>
    <input
      type="search"
      name="search"
      autocomplete="off"
      enterkeyhint="search"
      [attr.aria-label]="'SHARED_SEARCH' | translate"
      [placeholder]="'SHARED_SEARCH' | translate"
      [formControl]="searchControl()"
    />
  `,
  styleUrl: './search-input.component.scss',
})
export class SearchInputComponent {
  readonly searchControl = input.required<FormControl<string>>();
}
