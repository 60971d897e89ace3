import { afterNextRender, Component, inject, input, viewChildren, type ElementRef } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormGroupDirective, ReactiveFormsModule } from '@angular/forms';
import { latinDigits } from '@core/util/text/latin-digits';
import { TranslatePipe } from '@ngx-translate/core';
import type { CodeForm } from './code-form';

/** An input for a one-time code, with a cell for each character. */
@Component({
  selector: 'pv-segmented-input',
  imports: [ReactiveFormsModule, TranslatePipe],
  template: `
    @for (control of formArray().controls; track control) {
      <input
        #cell
        class="pv-input"
        type="text"
        autocapitalize="none"
        spellcheck="false"
        [attr.autocomplete]="$first ? 'one-time-code' : 'off'"
        [attr.aria-label]="'MFA_CODE_CELL_ARIA_LABEL' | translate: { position: $index + 1, count: $count }"
        [formControl]="control"
        (focus)="cell.select()"
        (input)="onInput($event, cell.value, $index)"
        (keydown)="onKeydown($event, $index)"
        (paste)="onPaste($event, $index)"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-auto-columns: minmax(0, 1fr);
      grid-auto-flow: column;
      gap: var(--pv-space-2);
    }

    // Overrides the red border that an invalid field has, because an empty cell isn't an error yet.
    input.pv-input.pv-input {
      block-size: 56px;
      padding: 0;
      border-color: var(--pv-control-border-color);
      font-size: var(--pv-font-heading);
      font-weight: var(--pv-weight-strong);
      text-align: center;
    }
  `,
  // A code reads from left to right in every language.
  host: { dir: 'ltr' },
})
export class SegmentedInputComponent {
  readonly formArray = input.required<CodeForm>();
  readonly autoFocus = input(true);

  private readonly cells = viewChildren<ElementRef<HTMLInputElement>>('cell');

  constructor() {
    afterNextRender(() => {
      if (this.autoFocus()) this.focus(0);
    });
    // Focuses the first cell on submit, so that the user can retype a rejected code.
    inject(FormGroupDirective)
      .ngSubmit.pipe(takeUntilDestroyed())
      .subscribe(() => this.formArray().valid && this.focus(0));
  }

  // The cells have no `maxlength`, because a password manager enters the whole code into the first cell.
  protected onInput(event: Event, text: string, index: number): void {
    const typedText = event instanceof InputEvent && event.inputType === 'insertText' ? event.data : null;
    this.fill(index, typedText ?? text);
  }

  protected onPaste(event: ClipboardEvent, index: number): void {
    event.preventDefault();
    event.stopPropagation();
    this.fill(index, event.clipboardData?.getData('text/plain') ?? '');
  }

  protected onKeydown(event: KeyboardEvent, index: number): void {
    const { controls } = this.formArray();
    const erasesPrevious = event.key === 'Backspace' && !controls[index]?.value;
    if (!erasesPrevious && event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return;

    const target = event.key === 'ArrowRight' ? index + 1 : index - 1;
    event.preventDefault();
    if (erasesPrevious) controls[target]?.setValue('');
    this.focus(target);
  }

  private fill(start: number, text: string): void {
    const { controls } = this.formArray();
    const characters = Array.from(latinDigits(text).replace(/[\s\p{Cf}]/gu, '')).slice(0, controls.length - start);
    if (characters.length === 0) return;
    characters.forEach((character, offset) => controls[start + offset]?.setValue(character));
    this.focus(Math.min(start + characters.length, controls.length - 1));
  }

  private focus(index: number): void {
    this.cells()[index]?.nativeElement.focus();
  }
}
