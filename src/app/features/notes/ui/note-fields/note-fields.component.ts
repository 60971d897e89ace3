import { Component, inject } from '@angular/core';
import { ControlContainer, FormGroupDirective, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { AutosizeDirective } from '@shared/forms/autosize.directive';
import { FormFieldErrorsComponent } from '@shared/forms/form-field-errors.component';
import { NotesSyncService } from '../../data/notes-sync.service';

/** The fields for a note's title and text. Place them inside a form that `injectNoteForm` has created. */
@Component({
  selector: 'pv-note-fields',
  imports: [FormFieldErrorsComponent, AutosizeDirective, ReactiveFormsModule, TranslatePipe],
  host: { '(focusin)': 'notes.onFieldFocus()' },
  viewProviders: [{ provide: ControlContainer, useExisting: FormGroupDirective }],
  template: `
    <label class="pv-field">
      <span class="required">{{ 'NOTES_GENERAL_TITLE' | translate }}</span>
      <input class="pv-input" formControlName="title" dir="auto" aria-required="true" autocapitalize="sentences" />
    </label>
    <pv-form-control-error controlName="title" />
    <label class="pv-field">
      {{ 'NOTES_PLACEHOLDER' | translate }}
      <span class="growing">
        <textarea
          class="pv-input"
          pvAutosize
          formControlName="body"
          rows="5"
          dir="auto"
          autocapitalize="sentences"
        ></textarea>
      </span>
    </label>
  `,
  styles: `
    @use 'forms';

    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--pv-space-1);
    }

    .required {
      @include forms.required;
    }

    .growing {
      @include forms.autosize;
    }

    textarea {
      min-block-size: calc(var(--note-rows, 5) * 1lh + var(--pv-space-5));
    }
  `,
})
export class NoteFieldsComponent {
  protected readonly notes = inject(NotesSyncService);
}
