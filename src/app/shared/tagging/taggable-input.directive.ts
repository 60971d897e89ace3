import { Directive, ElementRef, inject } from '@angular/core';
import { TaggableBaseDirective } from './taggable-base.directive';

/**
 * Adds mentions to a native input or textarea. Before sending, pass its text and the last `tagChanges` to
 * `transformDataToHtml`.
 */
@Directive({ selector: 'input[pvTaggableInput], textarea[pvTaggableInput]' })
export class TaggableInputDirective extends TaggableBaseDirective {
  private readonly field = inject<ElementRef<HTMLInputElement | HTMLTextAreaElement>>(ElementRef).nativeElement;

  protected anchor(): Element {
    return this.field.parentElement ?? this.field;
  }

  protected textBeforeCaret(): string {
    return this.field.value.slice(0, this.field.selectionStart ?? 0);
  }

  protected insertText(text: string, replacedLength: number): void {
    const caret = this.field.selectionStart ?? 0;
    this.field.focus();
    if (!text && !replacedLength) return;
    this.field.setRangeText(text, caret - replacedLength, caret, 'end');
    this.field.dispatchEvent(new Event('input', { bubbles: true }));
  }
}
