import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormGroupDirective } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY, merge, switchMap } from 'rxjs';

const DEFAULT_MESSAGES: Record<string, string> = {
  required: 'FORM_REQUIRED',
  email: 'FORM_EMAIL_ADDRESS',
  maxlength: 'FORM_MAX_LENGTH',
  url: 'FORM_URL',
  whitespace: 'FORM_WHITESPACE',
};

/**
 * Shows a field's first error after blur or submit. Always reserves a line for the error. If the line appeared on blur,
 * it would move the button that the user is about to press.
 */
@Component({
  selector: 'pv-form-control-error',
  imports: [TranslatePipe],
  template: '@if (message(); as message) { {{ message | translate }} }',
  styles: `
    @use 'colours';

    :host {
      display: block;
      min-block-size: 1rem;
      color: colours.on-card(warn);
      font-size: 0.8rem;
      font-weight: var(--pv-weight-medium);
      line-height: 1rem;
    }
  `,
  host: { 'aria-live': 'polite' },
})
export class FormFieldErrorsComponent {
  private readonly form = inject(FormGroupDirective);

  readonly controlName = input.required<string>();
  readonly controlGroup = input<string>();
  /** Translation keys by error key. They override the defaults. */
  readonly validationMessages = input<Record<string, string>>();

  private readonly path = computed(() => [this.controlGroup(), this.controlName()].filter(Boolean).join('.'));

  private readonly lastChange = toSignal(
    toObservable(this.path).pipe(
      switchMap((path) => merge(this.form.control.events, this.form.control.get(path)?.events ?? EMPTY)),
    ),
  );

  protected readonly message = computed(() => {
    this.lastChange();
    const control = this.form.control.get(this.path());
    if (!control?.errors || !(control.touched || this.form.submitted)) return undefined;

    const messages = { ...DEFAULT_MESSAGES, ...this.validationMessages() };
    return Object.keys(control.errors)
      .map((key) => messages[key])
      .find(Boolean);
  });
}
