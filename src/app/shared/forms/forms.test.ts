import { Component } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { render } from '@testing/render';
import { setUpStore } from '@testing/store-test-bed';
import { describe, expect, it } from 'vitest';
import { TextEmojisDirective } from '../emoji/text-emojis.directive';
import { FormFieldErrorsComponent } from './form-field-errors.component';
import { CustomValidators } from './validators';

@Component({
  imports: [FormFieldErrorsComponent, ReactiveFormsModule, TextEmojisDirective],
  template: `
    <form [formGroup]="form">
      <input formControlName="text" pvTextEmojis />
      <pv-form-control-error controlName="text" [validationMessages]="{ maxlength: 'Shorter, please' }" />
    </form>
  `,
})
class QuestionFormComponent {
  readonly form = new FormGroup({
    text: new FormControl('', [
      Validators.required,
      Validators.maxLength(20),
      CustomValidators.notWhitespaceValidator(),
    ]),
  });
}

async function renderForm() {
  setUpStore();
  const view = await render(QuestionFormComponent);
  const input = view.find('input') as HTMLInputElement;
  input.focus();
  const type = (text: string, caret = text.length) => {
    input.value = text;
    input.setSelectionRange(caret, caret);
    input.dispatchEvent(new Event('input'));
    return view.update();
  };
  return { ...view, input, type };
}

describe('form fields', () => {
  it.each([
    ['', ['containsMixedCase', 'containsNumber', 'containsSpecialChar']],
    ['Summit_2026', ['containsSpecialChar']],
    ['Été-2026', ['containsMixedCase']],
    ['Summit.2026', []],
  ])('for the password "%s", have the errors %j', (password, errors) => {
    const { containsMixedCase, containsNumber, containsSpecialChar } = CustomValidators;
    const control = new FormControl(password, [containsMixedCase, containsNumber, containsSpecialChar]);
    expect(Object.keys(control.errors ?? {})).toEqual(errors);
  });

  it('show their first error after submit or blur, and none after a reset', async () => {
    const { text, find, type, update, input } = await renderForm();
    expect(text()).toBe('');
    find('form').dispatchEvent(new Event('submit', { cancelable: true }));
    await update();
    expect(text()).toBe('FORM_REQUIRED');
    await type(' '.repeat(21));
    expect(text()).toBe('Shorter, please');

    find('form').dispatchEvent(new Event('reset'));
    await update();
    expect(text()).toBe('');
    await type('\t');
    input.dispatchEvent(new Event('blur'));
    await update();
    expect(text()).toBe('FORM_WHITESPACE');
  });

  it('replace typed emoticons with emoji and keep the caret in place', async () => {
    const { type, input, instance } = await renderForm();
    await type('>:( so :-d then', 10);
    expect(instance.form.value.text).toBe('😠 so 😄 then');
    expect(input.value.slice(input.selectionStart ?? 0)).toBe(' then');
  });
});
