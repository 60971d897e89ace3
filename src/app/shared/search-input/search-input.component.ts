import { afterRenderEffect, Component, input, viewChild, type ElementRef } from '@angular/core';
import { ReactiveFormsModule, type FormControl } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-search-input',
  imports: [ReactiveFormsModule, TranslatePipe],
  template: `
    <span class="material-icons" aria-hidden="true">search</span>
    <input
      #field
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
  private readonly field = viewChild.required<ElementRef<HTMLElement>>('field');

  readonly searchControl = input.required<FormControl<string>>();
  /** For a field that the user opens: it takes the focus whenever this turns true. */
  readonly opened = input(false);

  constructor() {
    afterRenderEffect(() => {
      if (this.opened()) this.field().nativeElement.focus();
    });
  }
}
